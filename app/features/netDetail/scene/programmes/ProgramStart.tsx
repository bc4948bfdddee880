import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Phrase } from '#/components/screen/Phrase';
import { Skeleton } from '#/components/screen/Skeleton';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useIntroduction } from '#/features/smartScene';
import type { Launch } from './launching';
import { ShareProgram } from './ShareProgram';

type Props = {
  launch: Launch;
  onStart: () => void;
  isBusy: boolean;
  /** Why the network can't have it. */
  whyNot?: string;
  /** Opens the Internet lines, if it needs more of them. */
  onLines?: () => void;
};

/**
 * Introduces a programme, such as cameras or television, that isn't set up on the network yet, with a button to start
 * it. `whyNot` says why that may fail; `onLines` opens the Internet settings, which may help.
 */
export function ProgramStart({ launch: { network, program }, onStart, isBusy, whyNot, onLines }: Props) {
  const t = I18n.t;
  const { key, name } = program;
  const { data, isPending } = useIntroduction(network, key);
  const { businessDesc, totalNum } = data?.introduction ?? {};
  const introduction = useRef<View>(null);
  // The introduction comes a moment later, and would push the button down.
  if (isPending) return <Skeleton kind="block" />;
  return (
    <Card
      badge={<StatusBadge text={t('NetSceneSmart.notInUse')} />}
      more={<ShareProgram name={name} introduction={introduction} />}
    >
      <View ref={introduction} collapsable={false} style={styles.introduction}>
        <Text role="heading" style={type.header}>
          {name}
        </Text>
        {businessDesc ? <Text style={type.text}>{businessDesc}</Text> : null}
        {totalNum ? (
          <Text style={type.text}>
            <Phrase text="NetSceneSmart.already" params={{ count: `${totalNum}+` }} marks={{ count: styles.count }} />
          </Text>
        ) : null}
      </View>
      {whyNot ? <Notice text={whyNot} action={onLines && t('toolkit.wanSet')} onAction={onLines} /> : null}
      <Button type={whyNot ? undefined : 'primary'} loading={isBusy} onPress={onStart}>
        {t('NetSceneSmart.enableScheme')}
      </Button>
    </Card>
  );
}

const styles = StyleSheet.create({
  // Gives the picture that is shared a margin.
  introduction: {
    gap: space.s,
    marginHorizontal: -space.l,
    marginVertical: -space.s,
    paddingHorizontal: space.l,
    paddingVertical: space.s,
    backgroundColor: Colors.bg3,
  },
  count: { fontWeight: '700' },
});
