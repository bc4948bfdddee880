export type FormProps = {
  phone: string;
  setPhone: (phone: string) => void;
  /** Goes on once the user has agreed to the privacy statement. */
  consented: (go: () => void) => void;
};
