/** `goOn` passes the error on to the previous handler. */
export type ErrorHandler = (error: unknown, goOn: () => void) => void;
