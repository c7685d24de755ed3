/*
 * Lists an enterprise's service accounts and lets a member subscribe or unsubscribe. No
 * subscription flag is stored: a member is subscribed while a CAST conversation with the service's
 * id exists among their conversations. The routes share one lookup for that conversation, and both
 * the listings and the answers to changes are built from its result.
 */
import { on, Refusal } from '../endpoints';
import type { House } from '../house';
import type { Enterprise, Person, Service } from '../world';

/** Service accounts that people can follow. */
export const services = ({ conversations }: House) => {
  // Compares serviceId as well as type, because a bot's notices are also CAST conversations but
  // belong to no service.
  const castOf = (enterprise: Enterprise, person: Person, service: Service) =>
    conversations.of(enterprise, person).find(({ type, serviceId }) => type === 'CAST' && serviceId === service.id);
  const describeService = (enterprise: Enterprise, person: Person, service: Service) => {
    const fiber = castOf(enterprise, person, service)?.id;
    const { id, name, description, group } = service;
    // The fiber is the id of the subscription's conversation, so it is undefined exactly when
    // currentUserSubscribed is false.
    return { id, name, description, group, fiber, currentUserSubscribed: fiber !== undefined };
  };
  const findService = ({ services }: Enterprise, serviceId: string | number) => {
    // A request may send the id as a number or a text, so 12 and "12" must both find the service
    // "12".
    const service = services.find(({ id }) => id === String(serviceId));
    if (!service) throw new Refusal(404, `no service account ${serviceId}`);
    return service;
  };

  return [
    on('GET /rest/service/user', { who: 'member', hasLanguage: true }, ({ enterprise, person }) =>
      enterprise.services
        .map(service => describeService(enterprise, person, service))
        .filter(({ currentUserSubscribed }) => currentUserSubscribed),
    ),
    on(
      'GET /rest/service',
      { who: 'member', hasLanguage: true, query: { checkUserSubscribe: 'text' } },
      ({ enterprise, person }) => enterprise.services.map(service => describeService(enterprise, person, service)),
    ),
    on(
      'GET /rest/service/name/{name}',
      { who: 'member', hasLanguage: true, query: { checkUserSubscribe: 'text' } },
      ({ enterprise, person, path }) =>
        enterprise.services
          .filter(({ name }) => name.toLowerCase().includes(path.name.toLowerCase()))
          .map(service => describeService(enterprise, person, service)),
    ),
    on(
      'PUT /rest/service/subscription',
      { who: 'member', hasLanguage: true, json: { serviceId: 'id' } },
      ({ enterprise, person, body }) => {
        const service = findService(enterprise, body.serviceId);
        // Subscribing twice keeps the first conversation instead of making a second one.
        if (!castOf(enterprise, person, service))
          conversations.make(enterprise, 'CAST', person, [person.id], { name: service.botId, serviceId: service.id });
        return describeService(enterprise, person, service);
      },
    ),
    on(
      'DELETE /rest/service/subscription',
      { who: 'member', hasLanguage: true, json: { serviceId: 'id' } },
      ({ enterprise, person, body }) => {
        const service = findService(enterprise, body.serviceId);
        const cast = castOf(enterprise, person, service);
        // Removes the whole conversation, since it is the subscription. Without one nothing is
        // deleted, and the answer still describes the service.
        if (cast) enterprise.channels.delete(cast.id);
        return describeService(enterprise, person, service);
      },
    ),
  ];
};
