/** Stands in for the service that is being built: it answers no page. */
export class WindowEventsService {
  subscribe(): void {}
}
