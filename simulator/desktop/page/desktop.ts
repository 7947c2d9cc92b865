import type { Gesture, Scene } from '../scene';
import { WindowFrames } from './windows';
import './desktop.css';

/** Draws the desktop as the service process tells it, and reports what the person in front of it does. */
export function startDesktop(): void {
  const line = new WebSocket(`ws://${location.host}/desktop`);
  const report = (...gesture: Gesture) => line.send(JSON.stringify(gesture));
  const windows = new WindowFrames(document.body, report);
  line.onopen = () => report('resize', innerWidth, innerHeight);
  line.onmessage = ({ data }: MessageEvent<string>) => windows.draw((JSON.parse(data) as Scene).windows);
  window.addEventListener('resize', () => report('resize', innerWidth, innerHeight));
}
