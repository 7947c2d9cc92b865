/*
 * Answers the pages' requests about room boundary templates: reading and setting a camera's
 * default, looking after the stored list, and moving templates to and from files. Three tables
 * built from the same services are merged into one. A template meant for a camera is first looked
 * up or checked for duplicates, then checked by `usable`, and only then sent. Failures leave as
 * errors whose texts are meant for the page, and the helpers after the tables produce most of
 * them.
 */
import { RoomBoundaryEvents } from '@shared/events';
import { enumAPIReturnCode, type RoomBoundaryTemplate, WindowType } from '@shared/models';
import { type AppConfigurationService } from '../../services/settings/app-configuration.service';
import { type DetectionZoneDeviceService } from '../../services/room-boundary/detection-zone-device.service';
import { type DialogService } from '../../services/windows/dialog.service';
import { type LoggingService } from '../../services/logging/logging.service';
import { type RoomBoundaryStorageService } from '../../services/room-boundary/room-boundary-storage.service';
import { type RoomBoundaryTemplateExportImportService } from '../../services/room-boundary/room-boundary-template-export-import.service';
import { type WindowService } from '../../services/windows/window.service';
import { messageOf } from '../../helpers/failures';
import { type ChosenFiles } from '../../services/platform/chosen-files';
import { type Handlers } from '../handlers';
import { source } from '../renderer-subscription-manager';

export interface RoomBoundaryServices {
  roomBoundaries: DetectionZoneDeviceService;
  roomBoundaryStorage: RoomBoundaryStorageService;
  roomBoundaryFiles: RoomBoundaryTemplateExportImportService;
  windows: Pick<WindowService, 'queryWindowsOfType'>;
  dialogs: DialogService;
  appConfiguration: AppConfigurationService;
  logging: Pick<LoggingService, 'error'>;
  chosenFiles: ChosenFiles;
}

/**
 * The tables are constants defined further down, which works because they are read only when this
 * function is called, after the module has loaded. No event is named in two of them; if one were,
 * the later spread would win.
 */
export const roomBoundaryHandlers = (services: RoomBoundaryServices): Handlers => ({
  ...cameraHandlers(services),
  ...templateHandlers(services),
  ...fileHandlers(services),
});

const cameraHandlers = (services: RoomBoundaryServices): Handlers => {
  const { roomBoundaries: cameras, roomBoundaryStorage: storage } = services;
  return {
    [RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate]: ({ deviceId }) => templateOf(deviceId, services),
    // The lookup and the check run inside the callback, so a missing id or an unknown template
    // gets the same leading text as a failure of the camera.
    [RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate]: ({ deviceId, roomBoundaryTemplateId }) =>
      failingWith('Error while setting default room boundary template. ', async () =>
        cameras.setRoomBoundaryDefaultTemplate(
          deviceId,
          usable(storedTemplate(roomBoundaryTemplateId, services), services),
        ),
      ),
    // The duplicate check stands outside `failingWith`, so "Template already defined" reaches the
    // caller without the leading text. It also throws before a promise exists, and neither the
    // camera nor the storage has been changed by then.
    [RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate]: ({ deviceId, roomBoundaryTemplate }) => {
      refuseDuplicate(roomBoundaryTemplate, services);
      return failingWith('Error while setting default room boundary template. ', async () => {
        // A template that the camera refuses isn't kept.
        await cameras.setRoomBoundaryDefaultTemplate(deviceId, usable(roomBoundaryTemplate, services));
        storage.saveRoomBoundaryTemplate(roomBoundaryTemplate);
        // The answer is what storage finds for this boundary, not the object that the page sent.
        return storage.getTemplateBasedOnRoomBoundary(roomBoundaryTemplate);
      });
    },
    [RoomBoundaryEvents.ResetRoomBoundary]: ({ deviceId }) =>
      failingWith('Error while reset room boundary. ', () => cameras.resetRoomBoundary(deviceId)),
  };
};

const templateHandlers = (services: RoomBoundaryServices): Handlers => {
  const { roomBoundaryStorage: storage } = services;
  return {
    [RoomBoundaryEvents.GetAllRoomBoundaryTemplates]: () => storage.getRoomBoundaryTemplates(),
    [RoomBoundaryEvents.DeleteRoomBoundaryTemplate]: ({ templateId }) =>
      storage.removeRoomBoundaryTemplate(templateId),
    [RoomBoundaryEvents.SaveEditedRoomBoundaryTemplate]: ({ roomBoundaryTemplate }) => {
      refuseDuplicate(roomBoundaryTemplate, services);
      // Storage reports an edit that it didn't make by a falsy result, not by a throw. Without
      // this line the page would get a template back as if the new name had been kept.
      if (!storage.editRoomBoundaryTemplateName(roomBoundaryTemplate)) throw new Error(notValid);
      return storage.getTemplateBasedOnRoomBoundary(roomBoundaryTemplate);
    },
  };
};

const fileHandlers = (services: RoomBoundaryServices): Handlers => {
  const { appConfiguration, chosenFiles, dialogs, roomBoundaryStorage: storage, windows } = services;
  const { roomBoundaryFiles: files } = services;
  // Looked up anew on each call, so a main window that opens or closes after the table was built
  // is taken into account. Gives undefined when there is none.
  const mainWindow = () => windows.queryWindowsOfType(WindowType.Main).first?.browser;
  return {
    [RoomBoundaryEvents.ExportRoomBoundaryTemplates]: async ({ roomBoundaryTemplates }) => {
      const window = mainWindow();
      // With no main window to hold the dialog, an export answers false, while browsing for an
      // import throws.
      if (!window) return false;
      const proposed = appConfiguration.defaultExportRoomBoundaryTemplatesOutputFileName;
      const file = await dialogs.showSaveDialogJson(window, proposed);
      // An empty name means that no file was chosen: the answer is false and nothing is exported.
      // Otherwise the result of the export is the answer.
      return file !== '' && files.exportTemplates(roomBoundaryTemplates, file);
    },
    [RoomBoundaryEvents.ImportRoomBoundaryTemplatesBrowseFile]: async () => {
      const window = mainWindow();
      if (!window) throw new Error('mainWindow.browser is mandatory');
      return dialogs.showOpenDialog(window, 'json');
    },
    [RoomBoundaryEvents.ParseImportFile]: async ({ filePath }) => {
      // The path comes from the page, so `check` throws unless it was picked in a dialog, and that
      // happens before the file is validated.
      const templates = await files.validateImportFile(chosenFiles.check(filePath));
      if (!templates) throw new Error('Invalid or empty file.');
      return templates;
    },
    [RoomBoundaryEvents.RunTemplateImportFromFile]: ({ templatesToImport }) => {
      const found = files.filterNewTemplatesToImport(templatesToImport, storage.getRoomBoundaryTemplates());
      // The spread keeps the other fields of the filter's result, while its `templatesToImport` is
      // replaced by what storage returns on saving them.
      return { ...found, templatesToImport: storage.saveRoomBoundaryTemplates(found.templatesToImport) };
    },
    [RoomBoundaryEvents.RunFilterUniqueTemplates]: ({ templatesToFilter }) =>
      files.filterUniqueTemplates(templatesToFilter),
  };
};

const notValid = 'The room boundary is not valid.';

type Stored = RoomBoundaryTemplate | undefined;

/**
 * Asks the camera for its boundary and answers with what storage returns on saving it, so a mere
 * read of the default can write to the stored list. When the camera gives no boundary, storage
 * isn't touched. A camera without this feature gives the fixed text DEVICE_NOT_SUPPORTED and no
 * log entry; another failure is logged with its details and reaches the page only as a general
 * text.
 */
async function templateOf(deviceId: string, services: RoomBoundaryServices): Promise<Stored> {
  const { roomBoundaries: cameras, roomBoundaryStorage: storage, logging } = services;
  try {
    const boundary = await cameras.getRoomBoundaryDefaultTemplate(deviceId);
    return boundary && storage.saveTemplateByDeviceRoomBoundary(boundary);
  } catch (error) {
    // Anything can be thrown, null and undefined included, and destructuring either would throw a
    // second error here.
    const { code } = (error ?? {}) as { code?: unknown };
    if (code === enumAPIReturnCode.Not_Supported) throw new Error('DEVICE_NOT_SUPPORTED');
    logging.error(source, RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate, 'error occurred', error);
    throw new Error('Error while getting default room boundary template');
  }
}

function storedTemplate(id: string | undefined, services: RoomBoundaryServices): RoomBoundaryTemplate {
  // An empty id counts as missing too. As `refuse` returns never, the compiler knows that `id` is
  // a string from here on.
  if (!id)
    refuse(
      services,
      'roomBoundaryTemplateId is mandatory.',
      'Parameter roomBoundaryTemplateId is undefined.',
    );
  const template = services.roomBoundaryStorage.getRoomBoundaryTemplateBasedOnId(id);
  return (
    template ??
    refuse(
      services,
      `Couldn't find template with id ${id}`,
      `Room Boundary template with id: ${id} couldn't be found`,
    )
  );
}

/** An older list may hold spaces of any size. */
function usable(
  template: RoomBoundaryTemplate,
  { roomBoundaryStorage }: RoomBoundaryServices,
): RoomBoundaryTemplate {
  // Nothing is logged here, unlike in `refuse`. The template is returned unchanged so that the
  // check can stand inline as the argument of the camera call.
  if (!roomBoundaryStorage.isUsable(template)) throw new Error(notValid);
  return template;
}

/**
 * Returns quietly when storage knows no match. Otherwise the page gets a short text, and the log
 * gets the name and the size that clashed.
 */
function refuseDuplicate(template: RoomBoundaryTemplate, services: RoomBoundaryServices): void {
  if (!services.roomBoundaryStorage.isRoomBoundaryAlreadyDefined(template)) return;
  const { name, width, depth } = template;
  refuse(
    services,
    'Template already defined',
    `Room Boundary template with name ${name}, or width ${width} and depth ${depth} is already defined`,
  );
}

/**
 * Splits a refusal in two: the detailed text goes to the log, the short one to the caller. The
 * return type never lets it stand where a value is expected, as after `??` in `storedTemplate`.
 */
function refuse({ logging }: RoomBoundaryServices, text: string, logged: string): never {
  logging.error(source, 'error occurred', logged);
  throw new Error(text);
}

/** The pages show this text. */
async function failingWith<Result>(text: string, work: () => Promise<Result>): Promise<Result> {
  try {
    // The await is needed: a promise returned without it would reject outside this try block, and
    // its error would miss the leading text.
    return await work();
  } catch (error) {
    // The two parts are joined directly, which is why the callers' texts end with a full stop and
    // a space.
    throw new Error(`${text}${messageOf(error)}`);
  }
}
