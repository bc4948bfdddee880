export const median = (numbers) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)];

/**
 * Two rows of times, in milliseconds, that were taken in turns. What was measured one after the other is compared, since a
 * machine changes its pace within minutes.
 */
export const beside = (ours, name, others) => {
  const ratio = median(ours.map((time, round) => time / others[round]));
  return `${median(ours).toFixed(0)} ms; ${name}: ${median(others).toFixed(0)} ms; ratio ${ratio.toFixed(2)}`;
};
