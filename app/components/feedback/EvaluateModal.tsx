import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { size, space } from '../theme';

type Props = { type?: string; isOpen: boolean; title?: string; onClosed?: () => void };

const stars = [1, 2, 3, 4, 5];

/** A sheet on which the user gives one to five stars. The rating is recorded with the application's usage events. */
export const EvaluateModal = ({ type, isOpen, title, onClosed }: Props) => (
  <ModalSheet isOpen={isOpen} position="bottom" onClosed={onClosed} label={title}>
    {(close) => (
      <>
        <SheetHead title={title} onClose={close} />
        <Stars
          label={title}
          onRate={(score) => {
            trackEvent(eventRecords.evNpsRating, { type, score });
            toast.show(I18n.t('components.submitSuccess'));
            close();
          }}
        />
      </>
    )}
  </ModalSheet>
);

/** Shows the invitation above all screens, so that it stays when the calling screen closes. */
export const inviteToRate = (invitation: Pick<Props, 'type' | 'title'>) =>
  overlays.show({ kind: 'element', render: (close) => <EvaluateModal {...invitation} isOpen onClosed={close} /> });

/** Five stars, and the button that sends how many the user has pressed. */
function Stars({ label, onRate }: { label?: string; onRate: (score: number) => void }) {
  const [score, setScore] = useState(0);
  return (
    <View style={styles.body}>
      <View role="radiogroup" aria-label={label} style={styles.stars}>
        {stars.map((star) => (
          <Press
            key={star}
            role="radio"
            aria-checked={star === score}
            aria-label={`${star}`}
            onPress={() => setScore(star)}
            style={styles.star}
          >
            <Iconfont
              name={star <= score ? 'starfill' : 'star-outline'}
              size={36}
              color={star <= score ? Colors.warning3 : Colors.text3}
            />
          </Press>
        ))}
      </View>
      <Button type="primary" disabled={!score} onPress={() => onRate(score)}>
        {I18n.t('components.submit')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { padding: space.l, gap: space.xl },
  stars: { flexDirection: 'row', justifyContent: 'center', gap: space.s },
  star: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
