import type { Transfer, TransferNews } from '@/device';

export type TransferOrder = { start: Transfer } | { stop: string } | { line: boolean };
export type TransferReport = TransferNews | { kind: 'stopped'; id: string };
