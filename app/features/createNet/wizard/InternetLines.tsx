import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import { WanConfigForm } from '#/components/network/WanConfigForm';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { WanRouteLine } from '#/model/wan/WanConfig';
import { chooseLine, type Lines } from './lines';

type Props = {
  lines: Lines;
  isSupportWanTag: boolean;
  /** The devices are reached through these lines, so their number and types are fixed. */
  isFromAfar?: boolean;
  /** The user has pressed "Create", so that empty fields are errors, too. */
  isChecked: boolean;
  onChange: (change: (lines: Lines) => Lines) => void;
  /** Takes the account from the customer's old router, if the device can. */
  onLearn?: ComponentProps<typeof WanConfigForm>['showPppoeLearnCallBack'];
};

const countName = (count: number) =>
  [
    I18n.t('createNet2.singleLineWAN0'),
    I18n.t('createNet2.doubleLineWAN01'),
    I18n.t('createNet2.triLineWAN012'),
    I18n.t('createNet2.quadLineWAN0123'),
  ][count - 1];

/**
 * Lets the user choose how many Internet connections the network has, and enter how each goes online. On a router he
 * switches each port on or off instead. From afar, he can only change the connections in use.
 */
export function InternetLines({ lines, isSupportWanTag, isFromAfar = false, isChecked, onChange, onLearn }: Props) {
  const t = I18n.t;
  const { isRouter, options, entered } = lines;
  const chooseAt = (index: number) => onChange((current) => chooseLine(current, index));
  const formFor = ({ name, config }: WanRouteLine) => (
    <WanConfigForm
      wanName={name}
      wanConfig={entered[name] ?? config}
      isShowOldConfig
      isSupportWanTag={isSupportWanTag}
      isChangeTab={!isFromAfar}
      isChecked={isChecked && !!entered[name]}
      isShowPppoeLearn={!!onLearn}
      showPppoeLearnCallBack={onLearn}
      inputCallBack={(line) => onChange((current) => ({ ...current, entered: { ...current.entered, [name]: line } }))}
    />
  );
  const [firstOption] = options;
  if (!firstOption) return null;
  // `expand` marks the number of lines that is chosen. A router has one option, with all its ports: there, it marks the
  // ports that are switched on. From afar, the only option has the lines in use.
  const chosenOption = isRouter ? firstOption : options.find(({ expand }) => expand);
  const hasChoice = !isFromAfar && (isRouter ? firstOption.wan : options).length !== 1;
  return (
    <>
      {isFromAfar ? <Notice text={t('createNet2.lineInUse')} /> : null}
      {hasChoice ? <Text style={type.text}>{t('createNet2.activeLineToConfig')}</Text> : null}
      {hasChoice && !isRouter ? (
        <Rows>
          {options.map(({ wan, expand }, index) => (
            <Row key={wan.length} title={countName(wan.length)} chosen={expand} onPress={() => chooseAt(index)} />
          ))}
        </Rows>
      ) : null}
      {/* A router with several ports has a switch for each. */}
      {chosenOption?.wan.map((line, index) => {
        const { name, expand } = line;
        const link = index + 1;
        if (!isRouter || !hasChoice) {
          return (
            <Card
              key={`${chosenOption.wan.length} ${name}`}
              title={t('createNet2.InternetConnect', { link, wan: name })}
            >
              {formFor(line)}
            </Card>
          );
        }
        return (
          <Rows key={name}>
            <SwitchRow
              title={t('createNet.lineToPort', { link, port: name })}
              value={!!expand}
              onChange={() => chooseAt(index)}
            />
            {expand ? <Card>{formFor(line)}</Card> : null}
          </Rows>
        );
      })}
    </>
  );
}
