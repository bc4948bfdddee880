import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Field } from '#/components/screen/Field';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { hairline, space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { CountStepper } from '../CountStepper';
import { schemeEdition } from './schemeEdition';
import { type RoomCount, roomCounts } from './schemeLimits';
import type { RoomCondition } from './schemeRecords';
import { schemeText } from './schemeTexts';

type Props = { room: RoomCondition; onChange: (room: RoomCondition) => void };

/** Choices for the Wi-Fi devices in one kind of room: on the wall or the ceiling, and with one or two radio bands. */
function AccessPointFields({ room, onChange }: Props) {
  const { isApTypeWall, isApTypeCelling, apType, apTypeDetail } = room;
  return (
    <View style={styles.choices}>
      {isApTypeWall && isApTypeCelling ? (
        <Field label={schemeText('chooseMounting')}>
          <Segments
            options={[
              { value: 'wall', label: schemeText('wall') },
              { value: 'celling', label: schemeText('celling') },
            ]}
            value={apType}
            onChange={(next) => onChange({ ...room, apType: next })}
          />
        </Field>
      ) : null}
      {apType === 'celling' && schemeEdition().choosesBands ? (
        <Field label={I18n.t('makeSchemes.bands')}>
          <Segments
            options={[
              { value: 'single', label: I18n.t('makeSchemes.single') },
              { value: 'double', label: I18n.t('makeSchemes.double') },
            ]}
            value={apTypeDetail}
            onChange={(next) => onChange({ ...room, apTypeDetail: next })}
          />
        </Field>
      ) : null}
    </View>
  );
}

/**
 * The form for one kind of room in a quote: how many there are and how many people are in each. What the installer
 * decides, Wi-Fi devices and sockets, is folded away.
 */
export function RoomCard({ room, onChange }: Props) {
  const [isOpen, setOpen] = useState(false);
  const { name, selected, isPeopleType, portNumber, apType } = room;
  const countRow = (field: RoomCount) => {
    const title = schemeText(roomCounts[field]);
    return (
      <Row
        title={title}
        control={
          <CountStepper
            value={room[field]}
            min={field === 'number' ? 1 : 0}
            onChange={(value) => onChange({ ...room, [field]: value })}
            accessibilityLabel={labelled(name, title)}
          />
        }
      />
    );
  };
  const summary = I18n.t('makeSchemes.socketsNote', { place: schemeText(apType), count: Number(portNumber) });
  return (
    <Rows>
      <Row
        title={<Text style={type.name}>{name}</Text>}
        several
        chosen={selected}
        onPress={() => onChange({ ...room, selected: !selected })}
      />
      {selected ? countRow('number') : null}
      {selected && isPeopleType ? countRow('staNumber') : null}
      {selected ? (
        <Row
          title={I18n.t('makeSchemes.wifiAndSockets')}
          note={isOpen ? undefined : summary}
          onPress={() => setOpen(!isOpen)}
          unfolded={isOpen}
        />
      ) : null}
      {selected && isOpen ? (
        <>
          <AccessPointFields room={room} onChange={onChange} />
          {countRow('portNumber')}
        </>
      ) : null}
    </Rows>
  );
}

const styles = StyleSheet.create({
  choices: { ...hairline, gap: space.m, marginHorizontal: space.l, paddingVertical: space.m },
});
