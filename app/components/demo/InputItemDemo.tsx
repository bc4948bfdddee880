/*
 * Shows one input in several roles, together with a row of segments and a search field. Each
 * editable sample has its own piece of state, passed down as the value and set by the change
 * handler. The fields with a fixed value have no state, and nothing is saved or sent.
 */
import { useState } from 'react';
import { Field } from '../screen/Field';
import { SearchField } from '../screen/SearchField';
import { Segments } from '../screen/Segments';
import { InputItem } from '../spare/InputItem';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * Both conditions must hold. 'lin den1' has 8 characters but fails for its blank, and an empty
 * text fails for its length. The message is returned for valid texts too, so a caller has to look
 * at `valid` first.
 */
const validate = (text: string) => ({
  valid: text.length >= 8 && !/\s/.test(text),
  msg: words('At least 8 characters without blanks', '至少 8 个字符，不含空格'),
});

/** Shows fields for names, passwords and numbers, and a search field. */
export default function InputItemDemo() {
  // `words` supplies the initial value only; later renders keep what the user typed.
  const [name, setName] = useState(words('Linden guests', '林登访客'));
  const [password, setPassword] = useState('');
  // Kept as text although the field is for numbers, so an empty field needs no special number.
  const [rate, setRate] = useState('');
  // Must equal the `value` of one of the options below: 'both', '2' or '5'.
  const [band, setBand] = useState('both');
  // Feeds the search field alone; no list on this screen is filtered by it.
  const [search, setSearch] = useState('');
  // The fourth field gets its error text directly and does not go through `validate`, so its error
  // stands there from the start.
  return (
    <DemoScreen title={words('Inputs', '输入框')}>
      <Sample>
        <InputItem value={name} onChange={setName} clear isRequired maxLength={32}>
          {words('Name', '名称')}
        </InputItem>
        <InputItem
          value={password}
          onChange={setPassword}
          type="password"
          placeholder={words('At least 8 characters', '至少 8 个字符')}
          validate={validate}
        >
          {words('Password', '密码')}
        </InputItem>
        <InputItem value={rate} onChange={setRate} type="number" extra="Mbps" placeholder="100">
          {words('Speed limit', '限速')}
        </InputItem>
        <InputItem value="lin den1" error={words('At least 8 characters without blanks', '至少 8 个字符，不含空格')}>
          {words('With an error', '错误状态')}
        </InputItem>
        <InputItem value="192.168.110.1" editable={false}>
          {words('Read only', '只读')}
        </InputItem>
        <Field label={words('Band', '频段')}>
          <Segments
            value={band}
            onChange={setBand}
            options={[
              { value: 'both', label: words('Both', '双频') },
              { value: '2', label: '2.4 GHz' },
              { value: '5', label: '5 GHz' },
            ]}
          />
        </Field>
      </Sample>
      <Sample>
        <SearchField value={search} onChangeText={setSearch} />
      </Sample>
    </DemoScreen>
  );
}
