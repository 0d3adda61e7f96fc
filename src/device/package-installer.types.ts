/** Bytes. */
export interface PackageProgress {
  written: number;
  total?: number;
}

/** Installs a newer release of the application. */
export interface PackageInstaller {
  canInstall(): Promise<boolean>;
  /** Leads the viewer to the system's permission; answers whether that could be shown. */
  askGrant(): Promise<boolean>;
  /** Answers a handle for `install`. No redirect may lead from https to plain http. */
  fetchPackage(url: string): Promise<string>;
  /** Ends once the system has taken the package over. */
  install(file: string): Promise<void>;
  onProgress(listener: (progress: PackageProgress) => void): () => void;
  cancel(): void;
}
