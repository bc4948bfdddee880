import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { FREE_PORT } from '#/model/scene/config/SceneSwitch';

/** Moves television to this LAN port, or removes it from there. Returns undefined if no port would stay free. */
export const toggleTvPort = (marks: number[], position: number): number[] | undefined => {
  const newMarks = withoutTv(marks).with(position, marks[position] === FREE_PORT ? IPTV_MARK : FREE_PORT);
  return newMarks.includes(FREE_PORT) ? newMarks : undefined;
};

/** Frees the LAN port that television has. */
export const withoutTv = (marks: number[]) => marks.map((mark) => (mark === IPTV_MARK ? FREE_PORT : mark));
