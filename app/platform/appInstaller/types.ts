export type AppInstaller = {
  /** Whether the phone lets the application install packages. */
  canInstall: boolean;
  /** Hands a package file to the system, which asks the user. */
  install(path: string): Promise<void>;
};
