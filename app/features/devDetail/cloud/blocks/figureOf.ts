/**
 * Returns a figure from the cloud, which is a number or its digits. Undefined for anything else, such as null or "-".
 */
export const figureOf = (value: unknown): number | undefined => {
  const figure = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof figure === 'number' && Number.isFinite(figure) ? figure : undefined;
};
