/*
 * Builds a long gallery page from two tables and a few larger sections. `pages` maps route names
 * to titles and becomes rows that navigate; `samples` maps headings to draw functions whose
 * results are put below those headings. Sections that need state, such as `Forms`, `SettingRows`
 * and `Panel`, are components that keep it to themselves, so a change in one does not redraw the
 * whole page. Many handlers are empty functions, as these samples have nothing to do on a press.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { navigateByName } from '#/core/navigation';
import { type PanelCell, PortPanel } from '../device/PortPanel';
import { FormInput } from '../form/FormInput';
import { FormInputWrap } from '../form/FormInputWrap';
import { Select } from '../form/Select';
import { Link } from '../kit/Link';
import { GradientBackground } from '../picture/GradientBackground';
import { Port } from '../picture/Port';
import { PortLegend } from '../picture/PortLegend';
import { ActivityIndicatorText } from '../screen/ActivityIndicatorText';
import { NoData } from '../screen/NoData';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { SuccessResult } from '../screen/SuccessResult';
import { ToolTile } from '../screen/ToolTile';
import { ArrowListItem } from '../spare/ArrowListItem';
import { BtnCommon } from '../spare/BtnCommon';
import { DashLine } from '../spare/DashLine';
import { ErrorMsgContent } from '../spare/ErrorMsgContent';
import { FeedbackLink } from '../spare/FeedbackLink';
import { FloatingLabelInput } from '../spare/FloatingLabelInput';
import { LineControl } from '../spare/LineControl';
import { MainButton } from '../spare/MainButton';
import { ShadowButton } from '../spare/ShadowButton';
import { SwitchControl } from '../spare/SwitchControl';
import { Txt } from '../spare/Txt';
import { PromptSamples } from './PromptSamples';
import { DemoScreen, Sample } from './Sample';
import { WideSamples } from './WideSamples';
import { words } from './words';

/** Fields of all kinds, and the error line below one. */
function Forms() {
  // Typed as string or number because `setHours` is handed straight to `Select` as its `onChange`.
  // The value has to equal that of an option to stand for one: 24, or 168 for seven days of 24
  // hours.
  const [hours, setHours] = useState<string | number>(24);
  // Starts with three of the four parts of an IPv4 address, so the field with `autoCheckType="ip"`
  // begins with an unfinished text.
  const [address, setAddress] = useState('192.168.1');
  return (
    <>
      <FormInput iconName="email" placeholder={words('E-mail', '邮箱')} />
      <FormInput
        value={address}
        onChangeText={setAddress}
        autoCheckType="ip"
        placeholder={words('Address', 'IP 地址')}
      />
      <FormInput placeholder={words('Password', '密码')} passwordInput secureTextEntry />
      <FloatingLabelInput
        title={words('Serial number', '序列号')}
        hint={words('14 signs', '14 位')}
        notNull
        value="QKVUX1"
      />
      <FormInputWrap headTitle={words('Company', '公司')} isRequiedTips placeholder={words('Name', '名称')} />
      <FormInputWrap headTitle={words('Country', '国家')} isTouchClick placeholder={words('Choose one', '请选择')} />
      <FormInputWrap headTitle={words('Account', '账号')} editable={false} textValue="installer@example.com" />
      <Select value={hours} onChange={setHours} style={styles.select}>
        <Select.Option value={24}>{words('Last 24 hours', '最近 24 小时')}</Select.Option>
        <Select.Option value={168}>{words('Last 7 days', '最近 7 天')}</Select.Option>
      </Select>
      <ErrorMsgContent errorMsg={words('Enter the name of the company.', '请输入公司名称。')} />
    </>
  );
}

/** Shows rows with long texts beside short ones, to see how they fit. */
const LongRows = () => (
  <Rows title="Row">
    <Row title={words('Serial number', '序列号')} value="QKKIV0000001823" />
    <Row
      icon="email"
      title={words('Account', '账号')}
      value="maintenance.department@harbour-view-hotel.example.com"
      onPress={() => {}}
    />
    <Row
      icon="wifi"
      title={words('Restart the access points one after the other', '逐台重启接入点，避免全部同时断网')}
      value={words('Off', '关闭')}
      onPress={() => {}}
    />
    <Row
      title={words('Transmit power', '发射功率')}
      value={words('2.4G: Medium, 5G: High', '2.4G：中，5G：高')}
      onPress={() => {}}
    />
  </Rows>
);

/** Rows of a settings list, some with a switch. */
function SettingRows() {
  // One flag for three rows: the cameras, the guest Wi-Fi and PoE. Turning any of them turns the
  // other two, which shows `LineControl` and `SwitchControl` in the same state side by side.
  const [isOn, setOn] = useState(true);
  return (
    <Rows title="LineControl, SwitchControl, ArrowListItem">
      <LineControl
        switchText={words('Speed test', '网络测速')}
        iconName="cesu_new"
        badgeText={words('New', '新')}
        isNeedRight
        callBack={() => {}}
      />
      <LineControl
        switchText={words('Cameras in the list', '列表中的摄像头')}
        iconName="camera1"
        isNeedBorder
        isSwitch
        enable={isOn}
        onValueChange={setOn}
        callBack={() => {}}
      />
      <LineControl
        switchText={words('Guest Wi-Fi', '访客 Wi-Fi')}
        miniSwitchText={words('Clients reach the Internet, not each other', '客户端可上网，但不能互访')}
        isNeedBorder
        isSwitch
        enable={isOn}
        onValueChange={setOn}
      />
      <SwitchControl switchText="PoE" enable={isOn} onValueChange={setOn} />
      <ArrowListItem title={words('Version', '版本')} subtitle="1.0" fontname="guanyu" />
    </Rows>
  );
}

/**
 * `as const` keeps the literal names, so that each entry fits the `state` of a port instead of
 * widening to string. The order matters: `stateNames` in `Panel` is matched by position, and the
 * port at index 4 is the one drawn as fibre.
 */
const portStates = ['fast', 'slow', 'free', 'off', 'fault'] as const;

/** A port in each of its states, what the colours mean, and tiles that open tools. */
function Panel() {
  // An index into `portStates`. Since a single number is kept, exactly one port is chosen at a
  // time, the first one at the start.
  const [chosenIndex, setChosenIndex] = useState(0);
  // Runs parallel to `portStates`: the text at index 1, 'slower', belongs to 'slow'. A state added
  // there needs its text at the same place here, or the port gets no label and the legend falls
  // back to an empty text.
  const stateNames = [
    words('1000 Mbps and more', '千兆及以上'),
    words('slower', '低速'),
    words('no link', '未连接'),
    words('switched off', '已关闭'),
    words('fault', '异常'),
  ];
  // The ports are named from 1, so index 0 shows as port 1, while the choice is kept as the index.
  // Both the ports and the legend are made from `portStates`, which keeps their order the same.
  return (
    <>
      <View style={styles.ports}>
        {portStates.map((state, index) => (
          <Port
            key={state}
            state={state}
            name={`${index + 1}`}
            label={stateNames[index]}
            fibre={index === 4}
            chosen={index === chosenIndex}
            onPress={() => setChosenIndex(index)}
          />
        ))}
      </View>
      <PortLegend entries={portStates.map((state, index) => ({ state, text: stateNames[index] ?? '' }))} />
      <View style={styles.ports}>
        <ToolTile icon="wifi" label="Wi-Fi" onPress={() => {}} />
        <ToolTile icon="zhenduan_new" label={words('Diagnose', '诊断')} onPress={() => {}} />
        <ToolTile icon="shengji_new" label={words('Upgrade', '升级')} disabled onPress={() => {}} />
      </View>
    </>
  );
}

/** One of the two rows of a switch with 52 ports: odd numbers above even ones, with a gap after every six. */
const panelRow = (rowIndex: 0 | 1): PanelCell[] =>
  Array.from({ length: 26 }, (_, index): PanelCell[] => {
    // Row 0 gets the odd numbers and row 1 the even ones. Index 0 gives 1 and 2, index 25 gives 51
    // and 52, so ports above each other differ by one.
    const number = 2 * index + 1 + rowIndex;
    // The looks follow from the number, which gives a mixed but repeatable picture. Multiples of 7
    // are free, multiples of 5 carry the flash mark, and port 35 is both. The last four, 49 to 52,
    // are fibre. Ports of the upper row are turned upside down.
    const port: PanelCell = {
      name: `${number}`,
      state: number % 7 ? 'fast' : 'free',
      fibre: number > 48,
      upsideDown: rowIndex === 0,
      marks: number % 5 ? [] : ['flash'],
    };
    // True at index 6, 12, 18 and 24, where a null cell is put before the port as the gap. In the
    // upper row the gaps stand before ports 13, 25, 37 and 49. Index 0 is left out, or the row
    // would begin with a gap. As only the index counts, both rows have their gaps in the same
    // columns, and each has 26 ports and 4 gaps, 30 cells.
    const beginsGroup = index > 0 && index % 6 === 0;
    return beginsGroup ? [null, port] : [port];
  }).flat();

/** The components that screens of several areas share. */
const samples: Record<string, () => ReactNode> = {
  // The key serves as heading and as React key, so it must be unique. The function is called in
  // the middle of the page's render and is not a component itself. Keep hooks out of it: a sample
  // with state returns an element instead, as the entries for `Forms` and `Panel` do.
  BtnCommon: () => (
    <View style={styles.buttons}>
      <BtnCommon btnText={words('Save', '保存')} />
      <BtnCommon btnText={words('Saving', '保存中')} isShowLoading disAbled />
    </View>
  ),
  'ShadowButton, MainButton, Link': () => (
    <>
      <ShadowButton value={words('Submit', '提交')} />
      <MainButton value={words('Next', '下一步')} />
      <Link to="KitDemo" value={words('All controls', '全部控件')} />
    </>
  ),
  'FormInput, FormInputWrap, Select, ErrorMsgContent': () => <Forms />,
  'Port, PortLegend, ToolTile': () => <Panel />,
  // The odd row comes first and so is the first of the two `rows`; its ports are the ones marked
  // `upsideDown`.
  PortPanel: () => <PortPanel rows={[panelRow(0), panelRow(1)]} />,
  SuccessResult: () => (
    <SuccessResult
      summaryText={words('The network is ready', '网络已就绪')}
      detailText={['Linden guests', '192.168.110.1']}
    />
  ),
  GradientBackground: () => <GradientBackground width={200} height={60} />,
  DashLine: () => <DashLine len={38} isFault />,
  'ActivityIndicatorText, NoData': () => (
    <>
      <ActivityIndicatorText text={words('Reading', '读取中')} marginTop={0} />
      <NoData />
    </>
  ),
  // Walks over whatever `Txt` holds and writes each name in its own style, so a style added there
  // appears here without a change. `Style` needs its capital letter, since JSX takes a lower-case
  // tag for a built-in element.
  Txt: () => Object.entries(Txt).map(([name, Style]) => <Style key={name}>{name}</Style>),
};

/**
 * The key is the route name given to `navigateByName`, so it must match a registered route. The
 * value is a tuple and not a plain array because it is spread into `words`, and TypeScript has to
 * know that there are exactly two texts.
 */
const pages: Record<string, [english: string, chinese: string]> = {
  ChartDemo: ['Charts', '图表'],
  WebChartDemo: ['Charts from a page', '网页图表'],
  TopologyDemo: ['Topology', '拓扑'],
  MediaDemo: ['Pictures and sharing', '图片与分享'],
  WebPageDemo: ['Web pages', '网页'],
};

/** Lists the components that screens of several areas share. */
export default function ComonComponents() {
  // Rows and samples come in the order in which the tables list them, as objects keep the
  // insertion order of such string keys. Moving an entry in a table moves it on the page.
  return (
    <DemoScreen title={words('Shared components', '公共组件')} right={<FeedbackLink />}>
      <Rows>
        {Object.entries(pages).map(([route, name]) => (
          <Row key={route} title={words(...name)} onPress={() => navigateByName(route)} />
        ))}
      </Rows>
      <PromptSamples />
      <SettingRows />
      <LongRows />
      {Object.entries(samples).map(([name, draw]) => (
        <Sample key={name} title={name}>
          {draw()}
        </Sample>
      ))}
      <WideSamples />
    </DemoScreen>
  );
}

/**
 * `ports` lays out the row of ports as well as the row of tool tiles, so a change to it affects
 * both.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', margin: -10 },
  select: { alignSelf: 'flex-start' },
  ports: { flexDirection: 'row' },
});
