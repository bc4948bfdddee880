import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { CountStepper } from '../../CountStepper';
import { MAX_COUNT } from '../../maxCount';
import { RowWords } from '../QuoteRow';
import { isSame } from '../quoteChanges';
import { ModelSheet } from './ModelSheet';
import { withModel } from './withModel';

/**
 * A page where the user edits one device of a quote: its model, its number, and the number of rooms. The page of the
 * quote gets the result through `refresh`.
 */
export default function MSEditPlace({ route }: ScreenProps<'MSEditPlace'>) {
  const { item, refresh } = route.params;
  const [row, setRow] = useState(item);
  const [isOpen, setOpen] = useState(false);
  const isChanged = !isSame(row, item);
  useHeader({ title: item.room?.name ?? item.type, onBack: useWayBack(route, isChanged) });
  const { room, num } = row;
  const onSave = () => {
    if (!num || room?.number === 0) return toast.showCenterTips(I18n.t('validate.numNotZero'));
    // A number that the quote already had may stay.
    const isTooMany = (count = 0, before = 0) => count > MAX_COUNT && count !== before;
    if (isTooMany(num, item.num) || isTooMany(room?.number, item.room?.number)) {
      return toast.showCenterTips(I18n.t('validate.numTooLarge', { most: MAX_COUNT }));
    }
    refresh(row);
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type={isChanged ? 'primary' : undefined} onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Rows title={I18n.t('device.deviceClass')}>
        <Row title={<RowWords row={{ ...row, room: undefined }} />} onPress={() => setOpen(true)} />
      </Rows>
      <Card>
        {room ? (
          <Field label={I18n.t('common.roomNum')}>
            <CountStepper
              value={room.number}
              onChange={(number) => setRow({ ...row, room: { ...room, number: Number(number) } })}
            />
          </Field>
        ) : null}
        <Field label={I18n.t('common.geshu')}>
          <CountStepper value={num} onChange={(next) => setRow({ ...row, num: Number(next) })} />
        </Field>
      </Card>
      <ModelSheet
        isOpen={isOpen}
        row={row}
        onClosed={() => setOpen(false)}
        onChoose={(model) => setRow(withModel(row, model))}
      />
    </Screen>
  );
}
