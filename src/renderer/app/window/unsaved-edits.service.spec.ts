/*
 * Checks the order in which questions are asked, when asking stops, and what the window answers to
 * a close request. The second test goes the whole way: a pushed request reaches the close listener
 * that the service registered, and the answer comes back as a confirmation.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor, WindowMessagingEventType } from '@shared/events';
import { installBridge } from '../../testing/fake-bridge';
import { UnsavedEditsService } from './unsaved-edits.service';

describe('UnsavedEditsService', () => {
  // Answers are looked up when a question is asked, so a test can change the user's mind by
  // changing the object.
  function start(answers: Record<string, boolean>) {
    const bridge = installBridge();
    const edits = TestBed.inject(UnsavedEditsService);
    const asked: string[] = [];
    const protect = (name: string) =>
      edits.protect(async () => {
        asked.push(name);
        return answers[name];
      });
    return { bridge, edits, asked, protect };
  }

  it('asks for all that would be lost, from the top, until the user wants to keep something', async () => {
    const answers = { settings: true, editor: true };
    const { edits, asked, protect } = start(answers);
    protect('settings');
    const unprotect = protect('editor');

    // Two callers at once share one round, so each question is asked only once.
    expect(await Promise.all([edits.mayLeave(), edits.mayLeave()])).toEqual([true, true]);
    expect(asked).toEqual(['editor', 'settings']);

    // The editor was protected last and is asked first; its refusal leaves the settings unasked.
    answers.editor = false;
    expect(await edits.mayLeave()).toBe(false);
    expect(asked).toEqual(['editor', 'settings', 'editor']);

    unprotect();
    expect(await edits.mayLeave()).toBe(true);
    expect(asked.at(-1)).toBe('settings');
  });

  it('lets the window close once the user agrees, who has to see the question', async () => {
    const answers = { settings: false };
    const { bridge, edits, protect } = start(answers);
    // A plain boolean asks nobody, so it must not bring the window up.
    edits.protect(() => true); // nothing to lose
    const close = async (requestId: number) => {
      bridge.push(WindowMessagingEventType.RequestClose, requestId);
      // Waits for as many confirmations as the id says, so requests must be numbered 1, 2, 3
      // without gaps.
      await vi.waitFor(() => expect(confirmed()).toHaveLength(requestId));
    };
    const confirmed = () => bridge.sentOn(WindowMessagingEventType.ConfirmClose);
    await close(1);
    expect(bridge.sentOn(EventsDescriptor.ShowWindow)).toEqual([]);

    protect('settings');
    await close(2);
    expect(bridge.sentOn(EventsDescriptor.ShowWindow)).toHaveLength(1);
    answers.settings = true;
    await close(3);
    expect(confirmed()).toEqual([
      [1, true],
      [2, false],
      [3, true],
    ]);
  });
});
