export type FormProps = {
  phone: string;
  setPhone: (phone: string) => void;
  /** Runs `go` once the user has agreed to the privacy statement. */
  withConsent: (go: () => void) => void;
};
