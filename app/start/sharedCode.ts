/** A phone has all its code. */
export const bringSharedCode = () => undefined;
