import type { SnapshotFiles } from '@/cameras/snapshots';
import { plainPath } from '@/cameras/snapshots';
import { device } from '@/device';

const address = (path: string) => `file://${plainPath(path)}`;

/** The stills of cameras lie beside the downloads; their paths come without the scheme. */
export function keptSnapshots(): SnapshotFiles | null {
  const { files } = device();
  return (
    files && {
      directory: plainPath(`${files.root}snapshots`),
      exists: (path) => files.exists(address(path)),
      remove: (path) => files.remove(address(path)),
    }
  );
}
