export type AppInstaller = {
  /** The phone lets an application install a package itself. */
  canInstall: boolean;
  /** Hands a package file to the system, which asks the user. */
  install(path: string): Promise<void>;
};
