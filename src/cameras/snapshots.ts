/** Where the camera mode keeps its stills. */
export interface SnapshotFiles {
  directory: string;
  exists(path: string): Promise<boolean>;
  remove(path: string): Promise<void>;
}

let files: SnapshotFiles | null = null;

export function registerSnapshotFiles(next: SnapshotFiles | null): void {
  files = next;
}

export const snapshotFiles = (): SnapshotFiles | null => files;

export const plainPath = (path: string): string => path.replace(/^file:\/\//i, '');

/** The camera's id names the file, so it keeps nothing that could lead out of the folder. */
export function snapshotPathFor(directory: string, cameraId: string, ms: number): string {
  const name = cameraId.replace(/[^A-Za-z0-9_-]/g, '_') || 'camera';
  return `${plainPath(directory).replace(/\/+$/, '')}/${name}-${ms}.jpg`;
}

export const vlcHasPicture = ({ currentTime }: { currentTime?: number }): boolean => (currentTime ?? 0) > 0;

export const vlcSnapshotOk = ({ path, success }: { path?: string; success?: boolean }): boolean =>
  Boolean(path) && success !== false;
