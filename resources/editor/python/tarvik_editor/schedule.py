"""When the schedule of a scenario calls for a run."""
import datetime
import zoneinfo

from croniter import CroniterBadDateError, croniter


def occurrences(cron, zone, day_or, start, end, most):
    """At most so many times from `start` to `end`, both included, in the schedule's own zone.

    The expression is read by the clock on the wall: an hour that repeats in autumn counts once, and what falls into the
    hour that is missing in spring comes right after it.
    """
    zone = zoneinfo.ZoneInfo(zone or "UTC")
    wall = start.astimezone(zone).replace(tzinfo=None) - datetime.timedelta(seconds=1)
    times = croniter(cron, wall, ret_type=datetime.datetime, day_or=day_or)
    found = []
    while len(found) < most:
        try:
            time = times.get_next().replace(tzinfo=zone).astimezone(datetime.timezone.utc)
        except CroniterBadDateError:  # no year has that day, as the 31st of February
            break
        if time > end:
            break
        if time >= start.replace(microsecond=0):
            found.append(time.astimezone(zone))
    return found
