import { Notice } from '#/components/screen/Notice';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { endRoutesTo, linesBeyond, readUsers } from './linesGone';

type Props = NetworkTarget & { count: number; mayWrite: boolean };

/**
 * Warns of address ranges that still use an Internet line which was removed from the gateway. A button lets them use
 * any line. `count`: how many lines the gateway has.
 */
export function LinesLeft({ network, fromNimbo, count, mayWrite }: Props) {
  const target = { network, fromNimbo };
  const key = ['linesLeft', network.lnid, count];
  const { data: users = [] } = useRead(key, () => readUsers(target, linesBeyond(count)));
  const endRoutes = useWrite((line: string) => endRoutesTo(target, [line]), key, undefined, {
    name: `lines left ${network.lnid}`,
  });
  return users.map(({ line, names }) => (
    <Notice
      key={line}
      text={I18n.t('createNet.lineMissing', { line, names: listed(names) })}
      action={mayWrite && !endRoutes.isBusy ? I18n.t('createNet.useAnyLine') : undefined}
      onAction={() => endRoutes.run(line)}
    />
  ));
}
