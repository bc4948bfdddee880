/** `goOn` hands the error to whoever watched before. */
export type ErrorHandler = (error: unknown, goOn: () => void) => void;
