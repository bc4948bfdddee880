import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { appEvents } from '#/core/events';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useSwitchOff } from '../../useSwitchOff';
import { linesKey, readLines } from '../internetLines';
import { LinesInUse } from '../LinesInUse';
import { endRoutes, isLineGone, policyRoutesKey, readRoutes } from './policyRoutes';

/**
 * Lists the parts of the network that use an Internet line of their own. If the user turns the switch on, the page
 * around this card opens the set-up. If he turns it off, all parts may use any line again.
 */
export default function PolicyRoute({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const key = policyRoutesKey(network);
  const query = useRead(key, () => readRoutes(network));
  const { lines = [] } = useRead(linesKey(network), () => readLines(network)).data ?? {};
  const { askToEnd, isEnding, mayEnd } = useSwitchOff({
    network,
    fromNimbo,
    queryKey: key,
    title: t('sceneApply.endRoutesTitle'),
    message: t('sceneApply.endRoutesText'),
    endProgram: () => endRoutes(network),
    showsProgress: false,
  });
  const edit = () => navigate('PolicyRouterSet', { network, fromNimbo });
  const change = (isOn: boolean) => (isOn ? appEvents.emit('triggerPolicyRouter') : askToEnd());
  return (
    <>
      <LinesInUse network={network} />
      <Reading query={query} loading={<Skeleton kind="rows" />} failure={t('PolicyRouterSet.notRead')}>
        {(routes) => (
          <>
            <Rows title={t('NetSceneSmart.schemeConfig')}>
              <SwitchRow
                title={t('sceneApply.policyRouter')}
                value={routes.length > 0}
                loading={isEnding}
                disabled={!mayEnd}
                onChange={change}
              />
            </Rows>
            {routes.length ? (
              <Rows title={t('common.configed')}>
                {routes.map(({ lanIp, wanIp, lanDesc, wanAlias }) => (
                  <Row
                    key={`${lanIp} ${wanIp}`}
                    title={lanDesc || lanIp}
                    note={t(`PolicyRouterSet.${isLineGone(lines, wanAlias) ? 'lineGone' : 'goWhichLine'}`, {
                      lineName: wanAlias,
                    })}
                    onPress={edit}
                  />
                ))}
              </Rows>
            ) : null}
          </>
        )}
      </Reading>
    </>
  );
}
