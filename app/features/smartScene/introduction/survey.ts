import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The programme that the user rates. */
export type RatedPlan = { name: string; key: string };

export type SurveyQuestion = { qsId: string; test: string };

/** The programmes of a network that the user has been asked to rate, and whether he has. */
type Feedback = { groupId?: number; schemeScoreList?: { schemeKey: string; hasDoExpMeasure?: boolean }[] };

const feedbackIn = ({ app }: StoreState) => (app.smartSceneFeedbacks ?? []) as Feedback[];

const recordOf = (records: Feedback[], network?: NetworkRecord) =>
  records.find(({ groupId }) => groupId !== undefined && groupId === network?.nimboGroupId);

/** Tells whether the user has rated a programme of the network. */
export const isRated = (state: StoreState, network: NetworkRecord, key: string): boolean =>
  !!recordOf(feedbackIn(state), network)?.schemeScoreList?.some((row) => row.schemeKey === key && row.hasDoExpMeasure);

/** Adds a programme to the network's record, where `submitSurvey` marks it as rated. */
export const expectRating = (network: NetworkRecord, key: string) => {
  const records = feedbackIn(store.getState());
  const feedback = recordOf(records, network) ?? { groupId: network.nimboGroupId };
  const { schemeScoreList = [] } = feedback;
  if (schemeScoreList.some(({ schemeKey }) => schemeKey === key)) return;
  const newFeedback: Feedback = {
    ...feedback,
    schemeScoreList: [...schemeScoreList, { schemeKey: key, hasDoExpMeasure: false }],
  };
  const otherRecords = records.filter((record) => record !== feedback);
  store.dispatch(appActions.setSmartSceneFeedback([...otherRecords, newFeedback]));
};

export const usualQuestions = (): SurveyQuestion[] =>
  [1, 2, 3, 4, 5, 6].map((index) => ({
    qsId: `qs_usability_${index}`,
    test: I18n.t(`ExpMeasureScore.qstest${index}`),
  }));

/**
 * Sends the user's scores for a programme to the usage statistics. Then marks the programme as rated if the user was
 * invited to rate it.
 */
export const submitSurvey = (
  network: NetworkRecord | undefined,
  plan: RatedPlan | undefined,
  answers: { qsText: string; score: number }[],
) => {
  for (const { qsText, score } of answers) {
    trackEvent(eventRecords.evSmartSceneSchemeQsScore, { schemeName: plan?.name, qsText, score }, { network });
  }
  const records = feedbackIn(store.getState());
  const feedback = recordOf(records, network);
  if (!feedback) return;
  const schemeScoreList = (feedback.schemeScoreList ?? []).map((row) =>
    row.schemeKey === plan?.key ? { ...row, hasDoExpMeasure: true } : row,
  );
  store.dispatch(
    appActions.setSmartSceneFeedback(
      records.map((record) => (record === feedback ? { ...feedback, schemeScoreList } : record)),
    ),
  );
};
