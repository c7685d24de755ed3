import { Agent } from 'node:http';
import { Agent as SecureAgent } from 'node:https';
import type { Socket } from 'node:net';

/**
 * For a connection that reads one piece of data in each turn of the loop. By itself it would read a flood of messages to
 * its end before anything else gets a turn.
 */
export function agentFor(url: string) {
  const agent: Agent = url.startsWith('https:') ? new SecureAgent() : new Agent();
  const connect = agent.createConnection.bind(agent);
  agent.createConnection = (...options) => {
    const socket = connect(...options) as Socket;
    return socket.on('data', () => {
      socket.pause();
      setImmediate(() => socket.resume());
    });
  };
  return agent;
}
