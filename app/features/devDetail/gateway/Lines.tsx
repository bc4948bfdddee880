import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type Rate, rateText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import type { WanLine } from '#/services/device/wanLan';

type Props = { rates?: (Rate & { name: string })[]; wan?: WanLine[] };

const protocols: Record<string, string | undefined> = {
  dhcp: 'DHCP',
  pppoe: 'PPPoE',
  static: 'devDetail.fixedAddress',
  none: 'devDetail.unused',
};

const protocolOf = ({ proto = '' }: WanLine = {}) => {
  const word = protocols[proto];
  return word?.includes('.') ? I18n.t(word) : (word ?? proto);
};

/** The lines to the Internet: how they dial, and what goes through them now. */
export const Lines = ({ rates = [], wan = [] }: Props) => (
  <Rows title={I18n.t('components.internet')}>
    {Array.from({ length: Math.max(rates.length, wan.length) }, (_, at) => {
      const rate = rates[at];
      const name = (rate?.name || `wan${at || ''}`).toUpperCase();
      return (
        <Row
          key={name}
          title={name}
          note={protocolOf(wan[at])}
          value={rate ? `↓ ${rateText(rate.down)}  ↑ ${rateText(rate.up)}` : '–'}
        />
      );
    })}
  </Rows>
);
