import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { askBefore } from '#/components/overlay/askBefore';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';

type Props = { text: string; question: string; isBusy: boolean; onEnd: () => void };

/** Below a `RequestCard`: withdraws the request, or ends the relation that came of it. */
export const EndRow = ({ text, question, isBusy, onEnd }: Props) => (
  <Rows>
    <Row
      title={text}
      danger
      arrow={false}
      disabled={isBusy}
      right={isBusy ? <ActivityIndicator size="small" /> : undefined}
      onPress={() => askBefore({ title: question, act: text }, onEnd)}
    />
  </Rows>
);
