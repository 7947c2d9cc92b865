/*
 * Carries out what pages ask of windows, through the window service or, for the focused window,
 * directly through Electron. Handlers under `byAsker` are given the asking page first and take its
 * window as the default or the only target. The others work from a query, an id in the request or
 * whichever window has the focus. Data passed between windows goes out as `MessageWindowWithData`,
 * whether it is meant for a parent or for a window named by id.
 */
import {
  BrowserWindowEvents,
  EventsDescriptor,
  WhiteboardEvents,
  WindowMessagingEventType,
} from '@shared/events';
import { BrowserWindow } from 'electron';
import { isPageContext } from '../../services/windows/page-context';
import { type WindowService } from '../../services/windows/window.service';
import { type Asker } from '../../channels/asker';
import { type Handlers } from '../handlers';

type Windows = { windows: WindowService };

export const windowHandlers = (services: Windows): Handlers => ({
  ...ownWindowHandlers(services),
  ...otherWindowHandlers(services),
});

/** What a page asks about its own window, or one that it names. */
const ownWindowHandlers = ({ windows }: Windows): Handlers => {
  // Looked up on each call. The result is undefined once the window is gone, and the `?.` in the
  // handlers then turns the request into nothing.
  const windowOf = ({ windowId }: Asker) => windows.queryWindows({ ids: [windowId] }).first;
  return {
    [EventsDescriptor.OpenWindow]: {
      // `showIfExists` is turned round, so leaving it out means that a further window may be
      // created. The asker's id is passed in any case but becomes the parent only with `asChild`.
      // A context that `isPageContext` doesn't accept is dropped, and the window is opened without
      // it.
      byAsker: ({ windowId }, type, showIfExists, asChild, context, payload) =>
        windows.openWindow(
          type,
          {
            createIfExists: !showIfExists,
            parentId: asChild ? windowId : undefined,
            askerId: windowId,
            payload,
          },
          isPageContext(context) ? context : undefined,
        ),
    },
    [EventsDescriptor.CloseWindow]: { byAsker: (asker, id) => windows.closeWindow(id ?? asker.windowId) },
    [EventsDescriptor.HideWindow]: { byAsker: (asker, id) => windows.hideWindow(id ?? asker.windowId) },
    [EventsDescriptor.ShowWindow]: { byAsker: (asker, id) => windows.showWindow(id ?? asker.windowId) },
    [EventsDescriptor.GetWindowDataUpdates]: { byAsker: (asker) => windowOf(asker)?.refreshWindowData() },

    [WindowMessagingEventType.ConfirmClose]: {
      byAsker: (asker, requestId, shouldClose) => windowOf(asker)?.confirmClose(requestId, shouldClose),
    },
    [WindowMessagingEventType.MessageParentWindow]: {
      byAsker: ({ windowId }, message) => {
        const parentId = windows.getWindowParentId(windowId);
        // A message from a window without a parent is dropped silently. Comparing with undefined,
        // not testing for truth, keeps an id of 0 valid.
        if (parentId !== undefined)
          windows.message(parentId, WindowMessagingEventType.MessageWindowWithData, message);
      },
    },
    [BrowserWindowEvents.SetCriticalState]: {
      // The flag comes from a page, so a missing or odd value is reduced to true or false first.
      byAsker: ({ windowId }, isOn) => windows.setCriticalState(windowId, Boolean(isOn)),
    },
  };
};

const otherWindowHandlers = ({ windows }: Windows): Handlers => ({
  [EventsDescriptor.QueryWindows]: (query) => windows.query(query),
  [WindowMessagingEventType.MessageWindowById]: ({ windowId, args }) => {
    // `args` has to be present: destructuring undefined throws, and then neither the title nor the
    // message is sent.
    const { templateName } = args;
    // The title changes only for a name that isn't empty, for example to "Video Preview - Small
    // room"; the message goes out either way.
    if (templateName) windows.setWindowTitle(windowId, `Video Preview - ${templateName}`);
    windows.message(windowId, WindowMessagingEventType.MessageWindowWithData, args);
  },
  [WhiteboardEvents.WhiteboardSetupWindowSave]: (parentWindowId) =>
    windows.message(parentWindowId, WhiteboardEvents.WhiteboardSetupWindowSave),

  // Gives undefined when none of the program's windows has the focus.
  [BrowserWindowEvents.GetFocusedWindow]: () => BrowserWindow.getFocusedWindow()?.id,
  // Nothing is closed here: the focused page is sent "close-window" and has to act on it.
  [BrowserWindowEvents.CloseFocusedWindow]: () =>
    BrowserWindow.getFocusedWindow()?.webContents.send('close-window'),
  // With no focused window the answer is a definite false, not undefined.
  [BrowserWindowEvents.WindowIsFullScreen]: () => BrowserWindow.getFocusedWindow()?.isFullScreen() ?? false,
  [BrowserWindowEvents.WindowSetFullScreen]: (isFullScreen) =>
    BrowserWindow.getFocusedWindow()?.setFullScreen(isFullScreen),
});
