import type { TraceEntry } from '../traces/debug-traces';
import { clockStamp } from './clock-stamp';
import type { Crumb } from './crumbs';

/** The longest line shown whole. */
export const LOG_LINE_CAP = 500;
const TAG = /^\s*\[([A-Za-z][\w-]*)\]/;

interface LogSection {
  title: string;
  lines: readonly string[];
}

export function logLine({ time, level, message, count }: TraceEntry): string {
  return `${clockStamp(time)} ${level.toUpperCase()} ${message}${count > 1 ? ` (x${count})` : ''}`;
}

export function clippedLine(text: string, cap = LOG_LINE_CAP): string {
  return text.length > cap ? `${text.slice(0, cap)}…` : text;
}

/** The bracketed tag that an entry begins with, else its level. */
export function logKind({ message, level }: Pick<TraceEntry, 'message' | 'level'>): string {
  return TAG.exec(message)?.[1]?.toLowerCase() ?? level;
}

export function logKinds(entries: readonly TraceEntry[]): string[] {
  return [...new Set(entries.map(logKind))].toSorted();
}

export function shownLogs(entries: readonly TraceEntry[], kind: string | null, query: string): TraceEntry[] {
  const words = query.trim().toLowerCase();
  return entries.filter(
    (entry) => (kind === null || logKind(entry) === kind) && entry.message.toLowerCase().includes(words),
  );
}

export function shownCrumbs(list: readonly Crumb[], query: string): Crumb[] {
  const words = query.trim().toLowerCase();
  return list.filter(({ msg, tag }) => msg.toLowerCase().includes(words) || tag.toLowerCase().includes(words));
}

/** The text of a copy-out; a single section needs no heading. */
export function logDump(sections: readonly LogSection[]): string {
  const kept = sections.filter((section, place) => section.lines.length > 0 || place === sections.length - 1);
  if (kept.length === 1) return kept[0]?.lines.join('\n') ?? '';
  return kept.map(({ title, lines }) => [`-- ${title} --`, ...lines].join('\n')).join('\n\n');
}
