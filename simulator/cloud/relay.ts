import { devicesAt, isUp } from '../air';
import { deviceOf, onlineStatusOf } from '../cloudWorld';
import { printLine } from '../device/router';
import { runCommandInStyle } from '../device/webApi';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Job, World } from '../world';

const ANSWER_MS = 1500;

const methods: Record<string, string> = {
  dev_sta: 'devSta',
  dev_config: 'devConfig',
  ac_config: 'acConfig',
  dev_cap: 'devCap',
};

/** Looks for a smart switch at its fixed address. The device takes a second address for that. */
const SWITCH_PROBE =
  /^if \[ -n "\$\(ip addr show (br-[lw]an) \|grep 10\.44\.77\.100\)" \]; then ip addr del 10\.44\.77\.100\/24 dev \1 2>\/dev\/null; fi && ip addr add 10\.44\.77\.100\/24 dev \1 2>\/dev\/null && dev_sta get -m neighborReachable '\{"ip":"10\.44\.77\.200"\}'(?:;| &&) ip addr del 10\.44\.77\.100\/24 dev \1 2>\/dev\/null$/;

type Echo = { command: string; response: string; rsp: unknown };

/** Tells whether a running smart switch is connected at the place of a device. */
const probeForSwitch = (world: World, device: Device, command: string): Echo => {
  const isThere = devicesAt(world, device.lanId).some(
    (otherDevice) => otherDevice.productType === 'LOQ' && isUp(world, otherDevice),
  );
  const rsp = { connected: `${isThere}` };
  return { command, response: JSON.stringify(rsp), rsp };
};

/** Runs a line on a router that has a command line of its own. */
const runRouterLine = (world: World, device: Device, command: string): Echo => {
  const rsp = printLine(world, device, command) ?? '';
  return { command, response: typeof rsp === 'string' ? rsp : JSON.stringify(rsp), rsp };
};

/**
 * Runs a command of the device's web API that was written as a line, such as `dev_sta set -m module '{"json": true}'`.
 * Reading commands print the document, or nothing if there is none; others print the result.
 */
const runApiLine = (world: World, device: Device, command: string): Echo => {
  const [, program = '', verb = '', module, argument = ''] =
    /^(\w+) (get|set|add|update|del) (?:-m|--module) "?(\w+)"?\s*([\s\S]*)$/.exec(command.trim()) ?? [];
  const kind = methods[program];
  const fail = (msg: string) => ({ command, response: JSON.stringify({ code: 1, msg }), rsp: { code: 1, msg } });
  if (!kind) return fail(`unknown command ${command}`);
  const text = /^'([\s\S]*)'$/.exec(argument.trim())?.[1] ?? argument.trim();
  let sentData: Doc | undefined;
  try {
    sentData = text ? JSON.parse(text) : undefined;
  } catch {
    return fail('the argument is no JSON');
  }
  const { code, data, error } = runCommandInStyle(world, device, `${kind}.${verb}`, { module, data: sentData });
  if (verb === 'get' && (code || data === undefined)) return { command, response: '', rsp: '' };
  if (code) return fail(error);
  const isRecord = data && typeof data === 'object' && !Array.isArray(data);
  const document = isRecord ? (kind === 'devSta' ? { code: 0, ...data } : data) : { code: 0, data };
  return { command, response: JSON.stringify(document), rsp: document };
};

const runLine = (world: World, device: Device, command: string): Echo => {
  if (SWITCH_PROBE.test(command)) return probeForSwitch(world, device, command);
  if (device.productType === 'GATEWAY') return runRouterLine(world, device, command);
  return runApiLine(world, device, command);
};

/** Returns the devices that the request names. Throws if there are none. */
const demandDevices = (request: SimulatedCloudRequest) => {
  const snList = (request.body.snList ?? []) as string[];
  if (!snList.length) throw new Refusal(3, 'snList is empty');
  return snList.map((sn) => deviceOf(request, sn));
};

/** Returns the command lines in the request. Throws if there are none. */
const demandLines = (commands: unknown) => {
  const lines = [commands ?? []].flat().map(String);
  if (!lines.length) throw new Refusal(3, 'command is empty');
  return lines;
};

/** Runs the lines on each online device. `selectFields` chooses the fields of each echo. */
const runLines = (world: World, devices: Device[], lines: string[], selectFields: (echo: Echo) => Partial<Echo>) =>
  devices.map((device) =>
    onlineStatusOf(world, device) === 'ON'
      ? {
          sn: device.serialNumber,
          status: 'FINISH',
          cliResponseList: lines.map((line) => selectFields(runLine(world, device, line))),
        }
      : { sn: device.serialNumber, status: 'FAILD', cliResponseList: [] },
  );

/** The first way to run lines: it returns a job, whose echoes are read later. */
route('POST', '/service/api/maint/web_cli_echo', (request) => {
  const { world } = request;
  const devices = demandDevices(request);
  const lines = demandLines(request.body.command);
  const id = `job${world.nextId()}`;
  const now = world.clock.now();
  const finish = () => runLines(world, devices, lines, ({ command, response }) => ({ command, response }));
  const sn = devices[0]?.serialNumber ?? '';
  const job: Job = { id, kind: 'relay', deviceSn: sn, groupId: 0, started: now, ends: now + ANSWER_MS, finish };
  world.jobs.set(id, job);
  // The devices run the lines even if the echoes are never read.
  world.clock.after(ANSWER_MS, () => finishJob(job));
  return { jobId: id };
});

/** Runs the lines of a job, unless that has been done. */
const finishJob = (job: Job) => {
  if (!job.finish) return;
  job.result = job.finish();
  job.finish = undefined;
};

/** Returns the result of a job, or null while it runs. */
const resultOf = (world: World, id: unknown): unknown => {
  const job = world.jobs.get(`${id}`);
  if (!job) throw new Refusal(5, 'The job does not exist');
  if (job.ends > world.clock.now()) return null;
  finishJob(job);
  return job.result;
};

route('GET', '/service/api/maint/web_cli_echo/list', (request) => {
  const { world, query } = request;
  const webCliEchoList = resultOf(world, query.jobId);
  const sn = world.jobs.get(`${query.jobId}`)?.deviceSn;
  deviceOf(request, sn);
  return { webCliEchoList: webCliEchoList ?? [{ sn, status: 'EXECUTING', cliResponseList: [] }] };
});

/** The second way to run lines: it waits for the devices and answers with their documents. */
const runLinesAtOnce = async (request: SimulatedCloudRequest) => {
  const { world } = request;
  const devices = demandDevices(request);
  const lines = demandLines(request.body.commands);
  await world.clock.wait(300);
  return {
    webCliEchoList: runLines(world, devices, lines, ({ command, response, rsp }) => {
      // Here a writing command has a text only if it failed.
      const failed = (rsp as Doc).code > 0;
      return { command, rsp, response: / get /.test(command) || failed ? response : '' };
    }),
  };
};
route('POST', '/ovraapp/webcli/execcli', runLinesAtOnce);
route('POST', '/ovraapp/webcli/execcliIntl', runLinesAtOnce);
