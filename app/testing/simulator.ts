import { configure, developmentSettings } from '#/core/settings';
import { type Simulator, type SimulatorOptions, startSimulator } from '../../simulator/start';

/** Starts a simulated world for a test file, and points the settings at it. */
export const useSimulator = (options?: SimulatorOptions): Simulator => {
  const simulator = {} as Simulator;
  beforeAll(async () => {
    Object.assign(simulator, await startSimulator(options));
    configure(developmentSettings(simulator.url));
  });
  afterAll(() => simulator.close());
  return simulator;
};
