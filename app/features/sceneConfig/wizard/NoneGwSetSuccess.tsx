import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { PlanRows } from './PlanRows';
import { SetUpDone } from './SetUpDone';

const words = (key: string) => I18n.t(`sceneSetSuccess.${key}`);

/**
 * The end of the wizard for a network without a gateway. Lists its VLANs, because the user has to set them up on his
 * router.
 */
export default function NoneGwSetSuccess({ route: { params } }: ScreenProps<'NoneGwSetSuccess'>) {
  const { network, upLinkStatus, wirelessList, lineNetList } = params;
  return (
    <SetUpDone network={network} text={words('isReady')}>
      {upLinkStatus ? (
        <Rows>
          <Row title={words('upLink')} value={upLinkStatus.status} />
        </Rows>
      ) : null}
      <PlanRows wirelessList={wirelessList} lineNetList={lineNetList} />
    </SetUpDone>
  );
}
