import type { ReactNode } from 'react';
import { Card } from '#/components/screen/Card';
import { I18n } from '#/core/text/I18n';

type Props = {
  onList: () => void;
  /** The front panel: `AcPortPanel` or `SwitchPortPanel`. */
  children: ReactNode;
};

export const PortStatusBlock = ({ onList, children }: Props) => (
  <Card title={I18n.t('devDetailIntl.portStatus')} more={I18n.t('devDetailIntl.portList')} onMore={onList}>
    {children}
  </Card>
);
