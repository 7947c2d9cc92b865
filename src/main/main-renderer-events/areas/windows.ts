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
import { handleChannel, onChannel } from '../../channels/channels';
import { type Handlers } from '../handlers';

/** What a page asks about its own window, or one that it names. */
export function subscribeToWindowRequests(windows: WindowService): void {
  const windowOf = ({ windowId }: Asker) => windows.queryWindows({ ids: [windowId] }).first;

  handleChannel(EventsDescriptor.OpenWindow, (asker, type, showIfExists, asChild, context, payload) =>
    windows.openWindow(
      type,
      { createIfExists: !showIfExists, parentId: asChild ? asker.windowId : undefined, payload },
      isPageContext(context) ? context : undefined,
    ),
  );
  onChannel(EventsDescriptor.CloseWindow, (asker, id) => windows.closeWindow(id ?? asker.windowId));
  onChannel(EventsDescriptor.HideWindow, (asker, id) => windows.hideWindow(id ?? asker.windowId));
  onChannel(EventsDescriptor.ShowWindow, (asker, id) => windows.showWindow(id ?? asker.windowId));
  onChannel(EventsDescriptor.GetWindowDataUpdates, (asker) => windowOf(asker)?.refreshWindowData());

  onChannel(WindowMessagingEventType.ConfirmClose, (asker, requestId, shouldClose) =>
    windowOf(asker)?.confirmClose(requestId, shouldClose),
  );
  onChannel(WindowMessagingEventType.MessageParentWindow, (asker, message) => {
    const parentId = windows.getWindowParentId(asker.windowId);
    if (parentId !== undefined)
      windows.message(parentId, WindowMessagingEventType.MessageWindowWithData, message);
  });
  onChannel(BrowserWindowEvents.SetCriticalState, (asker, isOn) =>
    windows.setCriticalState(asker.windowId, Boolean(isOn)),
  );
}

export const windowHandlers = ({ windows }: { windows: WindowService }): Handlers => ({
  [EventsDescriptor.QueryWindows]: (query) => windows.query(query),
  [WindowMessagingEventType.MessageWindowById]: ({ windowId, args }) => {
    const { templateName } = args;
    if (templateName) windows.setWindowTitle(windowId, `Video Preview - ${templateName}`);
    windows.message(windowId, WindowMessagingEventType.MessageWindowWithData, args);
  },
  [WhiteboardEvents.WhiteboardSetupWindowSave]: (parentWindowId) =>
    windows.message(parentWindowId, WhiteboardEvents.WhiteboardSetupWindowSave),

  [BrowserWindowEvents.GetFocusedWindow]: () => BrowserWindow.getFocusedWindow()?.id,
  [BrowserWindowEvents.CloseFocusedWindow]: () =>
    BrowserWindow.getFocusedWindow()?.webContents.send('close-window'),
  [BrowserWindowEvents.WindowIsFullScreen]: () => BrowserWindow.getFocusedWindow()?.isFullScreen() ?? false,
  [BrowserWindowEvents.WindowSetFullScreen]: (isFullScreen) =>
    BrowserWindow.getFocusedWindow()?.setFullScreen(isFullScreen),
});
