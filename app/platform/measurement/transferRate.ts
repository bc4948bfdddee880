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
 * Transfers data over several connections for `seconds`. Calls `tell` with the rate of each second, and returns
 * the total rate, in Mbps. Only chunks that have arrived count, because the first data only fills the phone's
 * buffers. Throws if nothing arrives.
 */
export const transferRate = async (
  transfer: Transfer,
  seconds: number,
  signal: AbortSignal,
  tell: (rate: number) => void,
): Promise<number> => {
  const end = new AbortController();
  const stop = () => end.abort();
  signal.addEventListener('abort', stop);
  let arrived = 0;
  let sampled = { arrived, at: Date.now() };
  let started = sampled;
  // The first second doesn't count: the connections only get up to speed.
  let isWarm = seconds <= 2;
  const timer = setInterval(() => {
    const before = sampled;
    sampled = { arrived, at: Date.now() };
    tell(megabits(arrived - before.arrived, sampled.at - before.at));
    if (!isWarm) started = sampled;
    isWarm = true;
  }, SAMPLE_INTERVAL_MS);
  const over = setTimeout(stop, seconds * 1000);

  const connection = async () => {
    for (let size = MIN_CHUNK_BYTES; !end.signal.aborted; ) {
      const began = Date.now();
      const moved = await transfer(size, end.signal);
      if (end.signal.aborted) return;
      arrived += moved;
      if (Date.now() - began < SHORT_CHUNK_MS) size = Math.min(size * 2, MAX_CHUNK_BYTES);
    }
  };
  try {
    await Promise.all(
      Array.from({ length: CONNECTIONS }, () =>
        connection().catch((error) => {
          if (!end.signal.aborted) throw error;
        }),
      ),
    );
  } finally {
    clearInterval(timer);
    clearTimeout(over);
    signal.removeEventListener('abort', stop);
    stop();
  }
  const rate = megabits(arrived - started.arrived, Date.now() - started.at);
  if (!rate) throw new Error('Nothing arrived');
  return rate;
};
