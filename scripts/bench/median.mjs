export const median = (numbers) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)];

/**
 * Compares two lists of times in milliseconds that were measured in turns. Each time is compared with its neighbour,
 * because a machine's speed changes within minutes.
 */
export const beside = (ours, name, others) => {
  const ratio = median(ours.map((time, round) => time / others[round]));
  return `${median(ours).toFixed(0)} ms; ${name}: ${median(others).toFixed(0)} ms; ratio ${ratio.toFixed(2)}`;
};
