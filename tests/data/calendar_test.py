#!/usr/bin/env python3
"""What an operator can do to the running periods of the server, through MORE_DAYS in content/tables/generate/activity_calendar.py."""
import datetime as dt
import os
import sys
import unittest

sys.dont_write_bytecode = True
sys.path.append(os.path.join(os.path.dirname(os.path.realpath(__file__)), '../../content/tables/generate'))
import activity_calendar as calendar

DECEMBER, JANUARY, FEBRUARY, MARCH = dt.date(2026, 12, 1), dt.date(2027, 1, 1), dt.date(2027, 2, 1), dt.date(2027, 3, 1)


def seasons(more):
    calendar.MORE_DAYS = {('BattlePass', start): days for start, days in more.items()}
    return [(start, end) for kind, start, end, _ in calendar.windows() if kind == 'BattlePass' and DECEMBER <= start < MARCH]


class MoreDays(unittest.TestCase):
    def test_a_season_is_made_longer_and_the_next_begins_after_it(self):
        for days in (5, 15):
            longer = JANUARY + dt.timedelta(days)
            self.assertEqual(seasons({DECEMBER: days}), [(DECEMBER, longer), (longer, FEBRUARY), (FEBRUARY, MARCH)])

    def test_no_season_loses_more_than_half_of_its_days(self):
        for start, days, lost in ((DECEMBER, 50, JANUARY), (JANUARY, 50, FEBRUARY), (DECEMBER, 16, JANUARY)):
            with self.assertRaisesRegex(SystemExit, f'BattlePass of {lost}'):
                seasons({start: days})


if __name__ == '__main__':
    unittest.main()
