import { useSelector } from 'react-redux';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { expectRating, isRated, type RatedPlan } from './survey';

type Props = { network: NetworkRecord; program: RatedPlan };

/** Opens the survey about a programme. Hidden once the user has answered it. */
export function SurveyInvitation({ network, program: { key, name } }: Props) {
  const isAnswered = useSelector((state: StoreState) => isRated(state, network, key));
  // The answer can be remembered only for a network in the cloud.
  if (isAnswered || !network.nimboGroupId) return null;
  const open = () => {
    expectRating(network, key);
    navigate('ScenePlanSurvey', { network, scenePlanInfo: { key, name } });
  };
  return (
    <Rows>
      <Row title={I18n.t('ExpMeasureScore.invitation')} note={name} onPress={open} />
    </Rows>
  );
}
