/*
 * Merges what is known about a gateway's Internet lines and lists them. `linesOf` joins settings
 * and rates into one `Line` per name, and `Lines` finds each line's address by looking for a port
 * of that name. Names must therefore be in upper case, as the ports' names are.
 */
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type Rate, rateText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import type { WanLine } from '#/services/device/wanLan';
import type { ShownPort } from './ports';

type LineData = { rates?: (Rate & { name: string })[]; wan?: WanLine[] };

/**
 * Values with a dot are text keys that `protocolText` translates; the others are shown as they
 * stand. A protocol missing here appears as the device wrote it.
 */
const protocols: Record<string, string | undefined> = {
  dhcp: 'DHCP',
  pppoe: 'PPPoE',
  static: 'devDetail.fixedAddress',
  none: 'devDetail.unused',
};

const protocolText = ({ proto = '' }: WanLine = {}) => {
  const word = protocols[proto];
  return word?.includes('.') ? I18n.t(word) : (word ?? proto);
};

export type Line = { name: string; rate?: Rate; wan?: WanLine };

/** Joins rates and settings by the names of the lines. Either may lack a line that the other one has. */
export const linesOf = ({ rates = [], wan = [] }: LineData): Line[] => {
  const lines = new Map<string, Line>();
  const add = (givenName: unknown, index: number, fields: Omit<Line, 'name'>) => {
    // An empty or missing name is replaced by one from the position: index 0 gives "WAN", index 1
    // gives "WAN1".
    const name = `${givenName || `wan${index || ''}`}`.toUpperCase();
    // Spreading the earlier entry keeps its settings when the rate is added: "wan" with settings
    // and "WAN" with a rate become one line.
    lines.set(name, { ...lines.get(name), ...fields, name });
  };
  for (const [index, line] of wan.entries()) add(line.ifname, index, { wan: line });
  for (const [index, rate] of rates.entries()) add(rate.name, index, { rate });
  return [...lines.values()];
};

type Props = { lines: Line[]; ports: (ShownPort | null)[] };

const rateTextOf = ({ rate }: Line) => (rate ? `↓ ${rateText(rate.down)}  ↑ ${rateText(rate.up)}` : '–');

/** The Internet lines with their protocols and addresses, and their rates if there are several. */
export const Lines = ({ lines, ports }: Props) => (
  <Rows title={I18n.t('components.internet')}>
    {lines.map((line) => (
      <Row
        key={line.name}
        title={line.name}
        note={[protocolText(line.wan), ports.find((port) => port?.name === line.name)?.address]
          .filter(Boolean)
          .join(' · ')}
        value={lines.length > 1 ? rateTextOf(line) : undefined}
      />
    ))}
  </Rows>
);
