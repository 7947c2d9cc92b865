import { UnsavedEditsService } from './unsaved-edits.service';

describe('UnsavedEditsService', () => {
  function start(answers: Record<string, boolean>) {
    const edits = new UnsavedEditsService();
    const asked: string[] = [];
    const protect = (name: string) =>
      edits.protect(async () => {
        asked.push(name);
        return answers[name];
      });
    return { edits, asked, protect };
  }

  it('asks for all that would be lost, from the top, until the user wants to keep something', async () => {
    const answers = { settings: true, editor: true };
    const { edits, asked, protect } = start(answers);
    protect('settings');
    const unprotect = protect('editor');

    expect(await Promise.all([edits.mayLeave(), edits.mayLeave()])).toEqual([true, true]);
    expect(asked).toEqual(['editor', 'settings']);

    answers.editor = false;
    expect(await edits.mayLeave()).toBe(false);
    expect(asked).toEqual(['editor', 'settings', 'editor']);

    unprotect();
    expect(await edits.mayLeave()).toBe(true);
    expect(asked.at(-1)).toBe('settings');
  });
});
