import { useState } from 'react';
import { Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { bandSteeringKey, getPriority5GComment, setPriority5GComment } from './bandSteering';

const answers = [
  ['feedbookPromote', 1],
  ['feedbookNoChange', 2],
  ['noFeedbook', 3],
] as const;

/**
 * Asks the user whether the Wi-Fi has improved since clients are moved to 5 GHz. Shows nothing once he has answered.
 */
export function ImprovementQuestion({ network }: { network: NetworkRecord }) {
  const words = (key: string) => I18n.t(`fiveGfirst.${key}`);
  const key = bandSteeringKey(network, 'comment');
  const { data: question } = useRead(key, () => getPriority5GComment(network));
  const [isAnswered, setAnswered] = useState(false);
  const send = useWrite(async (answer: 1 | 2 | 3) => {
    const { success, msg } = await setPriority5GComment(network, answer);
    setAnswered(true);
    toast.showCenterTips(success ? words('thkFeedBack') : msg || words('sendFeedBackFailHint'));
  }, key);
  const isDue = question?.code === 1;
  const shouldAsk = isDue && !isAnswered;
  if (!shouldAsk) return null;
  return (
    <Card>
      <Text style={type.name}>{words('commentHint')}</Text>
      {answers.map(([text, answer]) => (
        <Button key={text} disabled={send.isBusy} onPress={() => send.run(answer)}>
          {words(text)}
        </Button>
      ))}
    </Card>
  );
}
