import { type Container } from 'inversify';

declare const service: unique symbol;

/** The name of a service in the container; it carries the type of the service that stands behind it. */
export type ServiceIdentifier<Service> = symbol & { readonly [service]: Service };

export const identifier = <Service>(text: string) => Symbol(text) as ServiceIdentifier<Service>;

/** One row of the container: what an identifier stands for. */
export type Binding = (container: Container) => void;

/** A class and the identifiers of what its constructor takes, in the constructor's order. */
type ServiceClass<Service, Needs extends unknown[]> = new (...needs: Needs) => Service;
type IdentifiersOf<Needs extends unknown[]> = {
  [Position in keyof Needs]: ServiceIdentifier<Needs[Position]>;
};

const scoped =
  (scope: 'inSingletonScope' | 'inTransientScope') =>
  <Service, Needs extends unknown[]>(
    id: ServiceIdentifier<Service>,
    type: ServiceClass<Service, Needs>,
    needs: IdentifiersOf<Needs>,
  ): Binding =>
  (container) =>
    container
      .bind<Service>(id)
      .toResolvedValue((...services: Needs) => new type(...services), needs as never)
      [scope]();

/** One shared instance, built when it is first needed. */
export const single = scoped('inSingletonScope');

/** A new instance for each request. */
export const each = scoped('inTransientScope');

/** One shared instance of a class that takes what it needs as one object. */
export const singleByName =
  <Service, Needs extends object>(
    id: ServiceIdentifier<Service>,
    type: new (needs: Needs) => Service,
    needs: { [Name in keyof Needs]-?: ServiceIdentifier<Needs[Name]> },
  ): Binding =>
  (container) => {
    const names = Object.keys(needs);
    const named = (...services: unknown[]) =>
      new type(Object.fromEntries(names.map((name, at) => [name, services[at]])) as Needs);
    container
      .bind<Service>(id)
      .toResolvedValue(named, Object.values(needs) as never)
      .inSingletonScope();
  };

/** Another name for the instance behind `target`. */
export const alias =
  <Service>(id: ServiceIdentifier<Service>, target: ServiceIdentifier<Service>): Binding =>
  (container) =>
    container.bind<Service>(id).toService(target);
