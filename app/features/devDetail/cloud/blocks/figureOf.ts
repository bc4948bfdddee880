/** A figure as the cloud gives it: a number or its digits. Undefined for whatever is none, such as null and "-". */
export const figureOf = (value: unknown): number | undefined => {
  const figure = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof figure === 'number' && Number.isFinite(figure) ? figure : undefined;
};
