/** Moves about so many bytes, and gives how many they were. */
export type Transfer = (size: number, signal: AbortSignal) => Promise<number>;

const CONNECTIONS = 4;
const SMALLEST = 1 << 14;
const LARGEST = 1 << 22;
/** A piece that took less, in milliseconds, is followed by one of twice its size. */
const SHORT = 400;
const SAMPLE = 1000;

const megabits = (bytes: number, time: number) => (time > 0 ? (bytes * 8) / 1000 / time : 0);

/**
 * Transfers over several connections for so many seconds, tells the rate of every second and gives the whole in Mbps.
 * Only pieces that have arrived count: what is sent first fills the phone's own buffers. Fails when nothing arrives.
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
  // The first second only gets the connections up to speed.
  let isWarm = seconds <= 2;
  const timer = setInterval(() => {
    const before = sampled;
    sampled = { arrived, at: Date.now() };
    tell(megabits(arrived - before.arrived, sampled.at - before.at));
    if (!isWarm) started = sampled;
    isWarm = true;
  }, SAMPLE);
  const over = setTimeout(stop, seconds * 1000);

  const connection = async () => {
    for (let size = SMALLEST; !end.signal.aborted; ) {
      const began = Date.now();
      const moved = await transfer(size, end.signal);
      if (end.signal.aborted) return;
      arrived += moved;
      if (Date.now() - began < SHORT) size = Math.min(size * 2, LARGEST);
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
