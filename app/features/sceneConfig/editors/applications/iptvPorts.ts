import { IPTV_MARK } from '#/model/scene/config/buildScenePush';
import { FREE_PORT } from '#/model/scene/config/SceneSwitch';

/** Moves television to this LAN port, or removes it from there. Returns undefined if no port would stay free. */
export const pressTvPort = (marks: number[], position: number): number[] | undefined => {
  const next = withoutTv(marks).with(position, marks[position] === FREE_PORT ? IPTV_MARK : FREE_PORT);
  return next.includes(FREE_PORT) ? next : undefined;
};

export const withoutTv = (marks: number[]) => marks.map((mark) => (mark === IPTV_MARK ? FREE_PORT : mark));
