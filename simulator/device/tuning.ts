/*
 * Starts a tuning run for a LAN and reports on it, while `../tuning` does the work and keeps the
 * state. The `mode` of a read chooses the answer: whether a run is possible, what the last one
 * set, or otherwise how far the current one is.
 */
import { beginTuning, lastTuningOf, obstacleAt, tuningStateOf } from '../tuning';
import { command, configDocument } from './webApi';

command('devConfig.set', 'zar', ({ world, lan }) => {
  beginTuning(world, lan);
  return { code: 0, result: 'success' };
});

const codes = { many: '02521001', few: '02521002' };

/**
 * Without an earlier run the texts are empty and `ap_list` is an empty list. Numbers go out as
 * text.
 */
const lastRunReplyOf = (lastResult: ReturnType<typeof lastTuningOf>) => ({
  optimize_apnum: lastResult ? `${lastResult.points.length}` : '',
  percent: lastResult ? `${lastResult.percent}%` : '',
  run_end_time: lastResult?.endedAt ?? '',
  ap_list: (lastResult?.points ?? []).map(({ device, radios }) => ({
    mac: device.mac.toLowerCase(),
    rlst: radios.map(({ radioId, ...changes }) => ({
      id: `${radioId}`,
      ...Object.fromEntries(Object.entries(changes).map(([name, value]) => [name, `${value}`])),
    })),
  })),
});

command('devSta.get', 'zar', ({ world, lan, data }) => {
  // The obstacle, `many` or `few`, selects the code; without one the reply is the code ending in
  // 000.
  if (data.mode === 'is_need_zar') {
    const obstacle = obstacleAt(world, lan);
    return { rcode: obstacle ? codes[obstacle] : '02521000' };
  }
  if (data.mode === 'aplist') return lastRunReplyOf(lastTuningOf(lan));
  const { status, scanDegree, calcuDegree } = tuningStateOf(world, lan);
  return {
    status,
    scan_estimate_time: '2',
    scan_degree: `${scanDegree}`,
    calcu_degree: `${calcuDegree}`,
    alg_estimate_time: '1',
  };
});

/** The day is one digit, from 1 for Monday. */
configDocument('devConfig', 'zar_time', () => ({ enable: '0', week: '7', time: '03:00' }));
