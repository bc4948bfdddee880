import { useState } from 'react';
import { Iconfont } from '#/components/icon/Iconfont';
import { Colors } from '#/core/constants/Colors';
import { Row } from './Row';

const HIDDEN = '••••••••';

/** Shows its value only after it is pressed. */
export function SecretRow({ title, value }: { title: string; value: string }) {
  const [isShown, setShown] = useState(false);
  return (
    <Row
      title={title}
      value={isShown ? value : HIDDEN}
      right={<Iconfont name={isShown ? 'mimabukejian' : 'mimakejian'} size={22} color={Colors.text3} />}
      arrow={false}
      onPress={() => setShown(!isShown)}
    />
  );
}
