/*
 * Recommends firmware, runs upgrade jobs and offers firmware files for download. A job is planned
 * once, with its devices and their wanted versions fixed, and stored in the network's documents;
 * timers on the world's clock then install device by device. Its status is never stored but worked
 * out from `ends` and `aborted`. Each job carries times by two clocks: the world's decides what
 * happens, the phone's is only shown, and the two must not be mixed.
 */
import { demandWriting, deviceRowOf, devicesOf, networkOf, onlineStatusOf, pageOf } from '../cloudWorld';
import { digestOf, install, makeFirmwareFile } from '../firmwareFile';
import { bridgeFirmware } from '../models';
import { Answer, Refusal, route } from '../routes';
import type { Device, Doc, Network, World } from '../world';

// Upgrades through the cloud: what it recommends, and the jobs that install it.

type Job = {
  jobUniqueId: string;
  beginDate: number;
  startInterval: string;
  createTime: number;
  /** By the world's clock. */
  starts: number;
  ends: number;
  /** By the phone's clock, which keeps real time even if this world's runs faster. */
  finishedTime: number;
  aborted?: true;
  devices: { device: Device; wanted: string }[];
};

const jobsOf = (network: Network): Job[] => {
  network.documents.upgradeJobs ??= [];
  return network.documents.upgradeJobs;
};

/**
 * Also true for a job whose start is still to come, so a scheduled upgrade shows as EXECUTING and
 * blocks new ones until it ends or is aborted.
 */
const isRunning = (world: World, { ends, aborted }: Job) => !aborted && ends > world.clock.now();

/** Returns the devices for which the cloud recommends another firmware version. */
const outdatedDevicesOf = (world: World, network: Network) =>
  devicesOf(world, network).filter(({ recommended, software }) => recommended !== software);

/** Returns a device with the version that it is to get. */
const upgradeRowOf = (world: World, network: Network, device: Device, recommended: string): Doc => ({
  ...deviceRowOf(world, device, network),
  recommendSoftwareVersion: recommended,
  targetVersion: recommended,
  releaseNotes: 'Steadier roaming between access points',
});

route('GET', '/service/api/recommendUpgrade/devices', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.group_id);
  const list = outdatedDevicesOf(world, network).filter(
    (device) => !query.status || onlineStatusOf(world, device) === query.status,
  );
  const rows = list.map((device) => upgradeRowOf(world, network, device, device.recommended));
  return { deviceList: pageOf(rows, query, 1000), totalCount: rows.length };
});

route('GET', '/service/api/recommendUpgrade/jobs', (request) => {
  // Picks the four fields to show, which keeps the device objects and the world's times out of the
  // answer.
  const rows = jobsOf(networkOf(request, request.query.group_id)).map(
    ({ jobUniqueId, beginDate, startInterval, createTime }) => ({ jobUniqueId, beginDate, startInterval, createTime }),
  );
  return { jobList: pageOf(rows, request.query), totalCount: rows.length };
});

const demandJob = (network: Network, id: unknown) => {
  const job = jobsOf(network).find(({ jobUniqueId }) => jobUniqueId === id);
  if (!job) throw new Refusal(4040, 'The upgrade does not exist');
  return job;
};

route('GET', '/service/api/recommendUpgrade/logs', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.group_id);
  const job = demandJob(network, query.job_unique_id);
  const status = isRunning(world, job) ? 'EXECUTING' : job.aborted ? 'ABORT' : 'FINISH';
  // Uses the version wanted when the job was made, not today's recommendation, which may have
  // changed since.
  const logList = job.devices.map(({ device, wanted }) => {
    // The names with underscores only take these fields out of the row; the serial number returns
    // as `deviceSn`.
    const {
      serialNumber,
      sn: _,
      softwareVersion: __,
      onlineStatus: ___,
      ...row
    } = upgradeRowOf(world, network, device, wanted);
    return { ...row, deviceSn: serialNumber };
  });
  if (status !== 'FINISH') return { status, logList: pageOf(logList, query, 1000), failCount: 0 };
  // A device counts as failed if it doesn't run the wanted version when the log is read, for
  // instance because it was offline at its turn and was skipped.
  const failCount = job.devices.filter(({ device, wanted }) => device.software !== wanted).length;
  return { status, logList: pageOf(logList, query, 1000), failCount, finishedTime: job.finishedTime };
});

const HOUR = 3600 * 1000;
/** Devices begin one after the other, before the last one is back. */
const DEVICE_INTERVAL_MS = 15 * 1000;
/**
 * Time allowed for the last device after its turn has come, so that the job doesn't end while it
 * is still installing.
 */
const LAST_DEVICE_MS = 100 * 1000;

/** Returns the requested day, and the start by the phone's clock. */
const startOf = ({ schedule }: Doc) => {
  if (!schedule) return { beginDate: Date.now(), start: Date.now() };
  const [hours = 0, minutes = 0] = `${schedule.startInterval}`.split(':').map(Number);
  return { beginDate: schedule.beginDate, start: schedule.beginDate + hours * HOUR + minutes * 60 * 1000 };
};

route('POST', '/service/api/recommendUpgrade/condition', (request) => {
  const { world, body } = request;
  const network = demandWriting(request, networkOf(request, body.groupId));
  const jobs = jobsOf(network);
  // One job at a time per network; otherwise two jobs could install on the same device.
  if (jobs.some((job) => isRunning(world, job))) throw new Refusal(4041, 'An upgrade is under way already');
  const devices = outdatedDevicesOf(world, network)
    .filter((device) => !body.snList || body.snList.includes(device.serialNumber))
    .filter((device) => !body.status || onlineStatusOf(world, device) === body.status)
    .map((device) => ({ device, wanted: device.recommended }));
  // Guards the duration below, which would come out as 85 seconds for no device at all.
  if (!devices.length) throw new Refusal(4042, 'There is nothing to upgrade');
  const { beginDate, start } = startOf(body);
  // Carries the wait over from the phone's clock to the world's: a start 60 seconds ahead becomes
  // the world's now plus 60000. A start in the past becomes zero wait, so the job begins at once.
  const starts = world.clock.now() + Math.max(0, start - Date.now());
  // Three devices take 2 * 15 + 100 = 130 seconds: the third begins after 30 and has 100 left.
  const duration = (devices.length - 1) * DEVICE_INTERVAL_MS + LAST_DEVICE_MS;
  const job: Job = {
    jobUniqueId: `upgrade-${world.nextId()}`,
    beginDate,
    startInterval: new Date(start).toISOString(),
    createTime: Date.now(),
    starts,
    ends: starts + duration,
    finishedTime: start + duration,
    devices,
  };
  // Puts the newest job first, which is the order in which the jobs route pages them.
  jobs.unshift(job);
  devices.forEach(({ device, wanted }, index) => {
    world.clock.after(starts - world.clock.now() + index * DEVICE_INTERVAL_MS, () => {
      // Checked when the turn comes, because aborting doesn't cancel the timers. An abort after 20
      // seconds thus spares the third device, due at 30, but doesn't undo the first two.
      if (!job.aborted && onlineStatusOf(world, device) === 'ON') install(world, device, wanted);
    });
  });
  return {};
});

route('POST', '/service/api/recommendUpgrade/job/abort/:id', (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  demandJob(network, request.params.id).aborted = true;
  return {};
});

// Firmware that phones install on site.

const bundles: { devType: string; models: string; version?: string }[] = [
  { devType: 'VU', models: 'VU50-P::1.xx,VU32::1.xx,VU31::1.xx' },
  { devType: 'KIV', models: 'KIV24::1.xx,KIV40::1.xx,KIV60::1.xx,KIV20::1.xx' },
  // On site a smart switch doesn't tell its hardware version, so the models are also listed without one.
  { devType: 'LOQ', models: 'LQ10-P::1.xx,LQ18-P::1.xx,LQ26-P::1.xx,LQ10-P,LQ18-P,LQ26-P' },
  // Each model of the bridges has a file of its own.
  ...['PYK01', 'PYK50', 'PYK300'].map((model) => ({
    devType: model,
    models: `${model}::1.xx`,
    version: bridgeFirmware(5),
  })),
];
const NEW_VERSION = 'X62P5, Release(06186205)';
/**
 * Built once when the module loads, so that the size and digest in the list belong to the very
 * bytes that the download route sends. Bundles without a version of their own get `NEW_VERSION`.
 */
const files = bundles.map(({ devType, models, version = NEW_VERSION }) => {
  const file = makeFirmwareFile(models, version);
  return { devType, models, version, file, fileName: `${devType}_X62P5.tar.gz` };
});

route(
  'GET',
  '/ovraapp/firmware/experience',
  ({ origin }) => ({
    firmwareList: files.map(({ devType, models, version, file, fileName }) => ({
      devType,
      versionCode: version,
      fileName,
      fileSize: file.length,
      supportPids: models,
      downloadUrl: `${origin}/cloud4/firmware/${fileName}`,
      sha256: digestOf(file),
    })),
  }),
  { open: true },
);

route(
  'GET',
  '/firmware/:name',
  ({ params }) => {
    // Only exact names from the list are served; anything else gets an empty 404.
    const firmware = files.find(({ fileName }) => fileName === params.name);
    return firmware ? new Answer(firmware.file, 200, { 'content-type': 'application/x-gzip' }) : new Answer('', 404);
  },
  { open: true },
);
