import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BarSign, LineSign, SignGroup } from '#/components/chart/legend';
import { Card } from '#/components/screen/Card';
import { Segments } from '#/components/screen/Segments';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ExperienceBars, levels, SCORE_COLOR } from './ExperienceBars';
import { type Band, readChart, requestOf, todayIn } from './experience';
import { Fetch } from './Fetch';
import type { FocusProps } from './focus';
import { MonitorDatePicker } from './MonitorDatePicker';

type Props = FocusProps & { network: NetworkRecord };

/**
 * Shows in a chart how well the network served its clients on one day. The user chooses the day, and the radio band
 * that counts.
 */
export function MonitorStaExperience({ network, focusData, onFocus }: Props) {
  const t = I18n.t;
  const { timezone } = network;
  const [date, setDate] = useState(() => todayIn(timezone));
  const [band, setBand] = useState<Band>('all');
  /** Changes what is shown, which ends the focus on the old chart. */
  const choose = (change: () => void) => {
    onFocus('staExperience');
    change();
  };
  return (
    <Card
      title={t('NetMonitor.staExp')}
      more={<MonitorDatePicker value={date} onChange={(day) => choose(() => setDate(day))} />}
    >
      <Segments<Band>
        options={[
          { value: 'all', label: t('NetMonitor.all') },
          { value: '2.4G', label: t('NetMonitor._2_4G') },
          { value: '5G', label: t('NetMonitor._5G') },
        ]}
        value={band}
        onChange={(newBand) => choose(() => setBand(newBand))}
      />
      <View style={styles.wide}>
        {/* Reads the chart again when the text of the request changes. */}
        <Fetch
          url={JSON.stringify(requestOf(network, date, band))}
          doFetch={(request) => readChart(network, JSON.parse(request))}
        >
          <ExperienceBars timezone={timezone} focusData={focusData} onFocus={onFocus} />
        </Fetch>
      </View>
      <SignGroup>
        {levels.map(({ name, color }) => (
          <BarSign key={name} color={color}>
            {t(`NetMonitor.levels.${name}`)}
          </BarSign>
        ))}
        <LineSign color={SCORE_COLOR}>{t('NetMonitor.experience')}</LineSign>
      </SignGroup>
    </Card>
  );
}

const styles = StyleSheet.create({ wide: { marginHorizontal: -space.l, alignItems: 'center' } });
