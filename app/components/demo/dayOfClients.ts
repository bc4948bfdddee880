/** Looks random, but is the same on every start. */
const jitter = (index: number) => (Math.sin(index * 12.9898) * 43758.5453) % 1;

/** Clients of a hotel over one day, every half hour: [very good, good, poor, bad], and the score that follows. */
export const dayOfClients = Array.from({ length: 48 }, (_, index) => {
  const hour = index / 2;
  const night = Math.exp(-((hour - 4) ** 2) / 14);
  const evening = Math.exp(-((hour - 20.5) ** 2) / 9);
  const clients = 52 + 86 * evening - 30 * night + 6 * jitter(index);
  const load = 0.03 + 0.16 * evening;
  const counts = [1 - 2.6 * load, 1.5 * load, 0.75 * load, 0.35 * load].map((share) => Math.round(clients * share));
  return {
    time: `${String(Math.floor(hour)).padStart(2, '0')}:${index % 2 ? '30' : '00'}`,
    counts,
    score: Math.round(98 - 130 * load),
    download: Math.round(clients * (1.5 + 0.5 * jitter(index + 50)) * 10) / 10,
    upload: Math.round(clients * (0.4 + 0.12 * jitter(index + 99)) * 10) / 10,
  };
});
