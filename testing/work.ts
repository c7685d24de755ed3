/**
 * The milliseconds for which this thread has worked. Unlike the time that has passed, they say how much there is to do,
 * whatever else keeps the machine busy.
 */
export function workedMs() {
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}
