import type { ReactNode } from 'react';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { I18n } from '#/core/text/I18n';
import type { useLoopSwitches } from './useLoopSwitches';

type Props = Pick<ReturnType<typeof useLoopSwitches>, 'query' | 'isRead'> & { children: ReactNode };

/** The switches of a network, once they are known. */
export const LoopReading = ({ query, isRead, children }: Props) => (
  <Reading
    query={query}
    failure={I18n.t('NetDevDhcpSnooping.notRead')}
    isEmpty={(foundSwitches) => !foundSwitches.length && isRead}
    empty={<Empty icon="switch_new" title={I18n.t('domain.noSwitchInNet')} />}
  >
    {() => children}
  </Reading>
);
