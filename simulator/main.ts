/// <reference types="node" />
import { type SimulatorOptions, startSimulator } from './start';

/** Started by `npx tsx simulator/main.ts`. The options are environment variables. */
const { PORT, SPEED, SITE, NETWORKS, EDITION, WEB_FOLDER, DEV_SERVER, DEVICE_KEY } = process.env;

// Unset variables give port 5066 and speed 1, while the other options stay undefined. Environment
// variables are text, hence the conversions to numbers.
startSimulator({
  port: Number(PORT ?? 5066),
  speed: Number(SPEED ?? 1),
  site: SITE as SimulatorOptions['site'],
  networks: NETWORKS ? Number(NETWORKS) : undefined,
  edition: EDITION,
  folder: WEB_FOLDER,
  devServer: DEV_SERVER,
  deviceKey: DEVICE_KEY,
}).then(
  ({ url }) => console.log(`The application: ${url}\nThe simulated world: ${url}/console`),
  (error) => {
    // A taken port gets one plain line; other errors are printed whole.
    console.error(error.code === 'EADDRINUSE' ? `Port ${PORT ?? 5066} is taken.` : error);
    // The non-zero code tells a calling script that the start failed.
    process.exit(1);
  },
);
