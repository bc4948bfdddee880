import { ActionSheet } from './ActionSheet';
import { ActivityIndicator } from './ActivityIndicator';
import { Badge } from './Badge';
import { Button } from './Button';
import { Checkbox } from './Checkbox';
import { FloatWindow } from './FloatWindow';
import { InputItem } from './InputItem';
import { List } from './List';
import { Modal } from './Modal';
import { NoticeBar } from './NoticeBar';
import { Portal } from './Portal';
import { Progress } from './Progress';
import { Radio } from './Radio';
import { Slider } from './Slider';
import { Stepper } from './Stepper';
import { Steps } from './Steps';
import { Switch } from './Switch';
import { TextareaItem } from './TextareaItem';
import { Toast } from './Toast';

/** The themed controls, as the gallery shows them. Screens import the one they need from its own module. */
export const UiKit = {
  ActionSheet,
  ActivityIndicator,
  Badge,
  Button,
  Checkbox,
  FloatWindow,
  InputItem,
  List,
  Modal,
  NoticeBar,
  Portal,
  Progress,
  Radio,
  Slider,
  Stepper,
  Steps,
  Switch,
  TextareaItem,
  Toast,
};
