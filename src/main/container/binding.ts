declare const service: unique symbol;

/** The name of a service in the container; it carries the type of the service that stands behind it. */
export type ServiceIdentifier<Service> = symbol & { readonly [service]: Service };

export const identifier = <Service>(text: string) => Symbol(text) as ServiceIdentifier<Service>;

type Get = <Service>(id: ServiceIdentifier<Service>) => Service;

/** One row of the container: what an identifier stands for, and whether all who ask get the same one. */
export interface Binding {
  readonly id: symbol;
  readonly isShared: boolean;
  readonly make: (get: Get) => unknown;
}

/** A class and the identifiers of what its constructor takes, in the constructor's order. */
type ServiceClass<Service, Needs extends unknown[]> = new (...needs: Needs) => Service;
type IdentifiersOf<Needs extends unknown[]> = {
  [Position in keyof Needs]: ServiceIdentifier<Needs[Position]>;
};

const ofClass =
  (isShared: boolean) =>
  <Service, Needs extends unknown[]>(
    id: ServiceIdentifier<Service>,
    type: ServiceClass<Service, Needs>,
    needs: IdentifiersOf<Needs>,
  ): Binding => ({ id, isShared, make: (get) => new type(...(needs.map((need) => get(need)) as Needs)) });

/** One shared instance, built when it is first needed. */
export const single = ofClass(true);

/** A new instance for each request. */
export const each = ofClass(false);

/** One shared instance of a class that takes what it needs as one object. */
export const singleByName = <Service, Needs extends object>(
  id: ServiceIdentifier<Service>,
  type: new (needs: Needs) => Service,
  needs: { [Name in keyof Needs]-?: ServiceIdentifier<Needs[Name]> },
): Binding => {
  const rows = Object.entries<ServiceIdentifier<unknown>>(needs);
  const gather = (get: Get) => Object.fromEntries(rows.map(([name, need]) => [name, get(need)])) as Needs;
  return { id, isShared: true, make: (get) => new type(gather(get)) };
};

/** Another name for the instance behind `target`. */
export const alias = <Service>(
  id: ServiceIdentifier<Service>,
  target: ServiceIdentifier<Service>,
): Binding => ({ id, isShared: false, make: (get) => get(target) });
