import { type Question, notice } from '../controls/dialogs/questions.service';

/** Another space has the same name and size, in the words of the service process. */
export const isDuplicate = (error: unknown): boolean => String(error).includes('Template already defined');

export const duplicateText = 'An Roomwise with the same name and meeting room dimensions already exists.';

/** While the camera composes its picture itself, nobody can be marked in it. */
export const noPreviewText = 'The current Scenara or Automatic Zoom mode does not support video preview.';

/** Tells that something went wrong, or how it went otherwise. */
export const exclamation = (title: string, ...text: string[]): Question<void> => ({
  ...notice(title, ...text),
  icon: 'exclamation',
});

export const refusalNotice = (error: unknown): Question<void> =>
  exclamation(isDuplicate(error) ? duplicateText : 'Unknown error. Try again.');
