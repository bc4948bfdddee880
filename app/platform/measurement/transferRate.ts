/** Transfers about `size` bytes. Returns the exact number. */
export type Transfer = (size: number, signal: AbortSignal) => Promise<number>;

const CONNECTIONS = 4;
const MIN_CHUNK_BYTES = 1 << 14;
const MAX_CHUNK_BYTES = 1 << 22;
/** After a chunk that took less, the next one is twice as large. */
const SHORT_CHUNK_MS = 400;
const SAMPLE_INTERVAL_MS = 1000;

const megabits = (bytes: number, time: number) => (time > 0 ? (bytes * 8) / 1000 / time : 0);

/**
 * Measures the speed of a download or upload: transfers data over several connections for `seconds`, and returns the
 * total rate in Mbps. Calls `reportRate` with the rate of each second. Only chunks that have arrived count, because the
 * first data only fills the phone's buffers. Throws if nothing arrives.
 */
export const transferRate = async (
  transfer: Transfer,
  seconds: number,
  signal: AbortSignal,
  reportRate: (rate: number) => void,
): Promise<number> => {
  const run = new AbortController();
  const stop = () => run.abort();
  signal.addEventListener('abort', stop);
  const stopTimer = setTimeout(stop, seconds * 1000);

  let arrivedBytes = 0;
  const transferChunks = async () => {
    for (let size = MIN_CHUNK_BYTES; !run.signal.aborted; ) {
      const startedAt = Date.now();
      const transferredBytes = await transfer(size, run.signal);
      if (run.signal.aborted) return;
      arrivedBytes += transferredBytes;
      if (Date.now() - startedAt < SHORT_CHUNK_MS) size = Math.min(size * 2, MAX_CHUNK_BYTES);
    }
  };

  let lastSample = { bytes: 0, time: Date.now() };
  let firstSample = lastSample;
  // The first second doesn't count: the connections only get up to speed.
  let isWarm = seconds <= 2;
  const sampleTimer = setInterval(() => {
    const sampleBefore = lastSample;
    lastSample = { bytes: arrivedBytes, time: Date.now() };
    reportRate(megabits(lastSample.bytes - sampleBefore.bytes, lastSample.time - sampleBefore.time));
    if (!isWarm) firstSample = lastSample;
    isWarm = true;
  }, SAMPLE_INTERVAL_MS);

  const connections = Array.from({ length: CONNECTIONS }, () =>
    transferChunks().catch((error) => {
      if (!run.signal.aborted) throw error;
    }),
  );
  try {
    await Promise.all(connections);
  } finally {
    clearInterval(sampleTimer);
    clearTimeout(stopTimer);
    signal.removeEventListener('abort', stop);
    stop();
  }
  const rate = megabits(arrivedBytes - firstSample.bytes, Date.now() - firstSample.time);
  if (!rate) throw new Error('Nothing arrived');
  return rate;
};
