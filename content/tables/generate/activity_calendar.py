#!/usr/bin/env python3
"""Writes the activity calendar: what runs on which UTC day of the years below.

  activity_calendar.py FOLDER

The build runs it into build/generated/tables; its output is not committed. It writes ActivityOpenInfo,
Activity_StreakClimbMInfo, Activity_EndlessTreasureTheme, Activity_NewTreasureTheme, FestivalInfo, DailyActivityReward
and the server's schedule as CSV. The days after TABLE_YEARS go to one file a year in later/, so that a start of the
game does not have to read them all.

Each weekday greets or settles one thing, so that no morning becomes a queue of windows:
  Monday     results of the club treasure or the cup
  Tuesday    a race begins, for three days: in week A the race, in week B the model race. In the next two weeks they begin on Saturday
  Wednesday  the river, for a day, if the week's race begins on Saturday
  Thursday   until Sunday: in week A the club treasure, in week B the streak cup
  Friday     until Sunday: in week A the tower, in week B a treasure chain
  Saturday   the journey is settled; a race begins, or the river if there was one on Tuesday
  Sunday     a journey begins and runs to a Friday: map (two weeks), dig (one), dungeon (one); Halloween and Christmas have their own dungeon
There are tasks on Monday, Wednesday, Thursday and Sunday (DayOfWeekInfo), one ad gift a day, and a season of the battle pass each month, in the
skin of the time of year.

A player who has begun a race, map, dungeon or season of the pass keeps it to its own end when this file changes, or to the
later end if it is made longer. The next one of its kind begins after it, unless more than half of it is over by then."""
import datetime as dt
import os
import re
import sys

import activity_rewards
import sheets

YEARS = range(2026, 2041)
TABLE_YEARS = range(2026, 2029)
DAY = dt.timedelta(days=1)
FIRST, LAST = dt.date(YEARS[0], 1, 1), dt.date(YEARS[-1], 12, 31)

# The kinds that have a column in the calendar; the game keeps all others always open.
with open(os.path.join(os.path.dirname(__file__), '../../../src/data/tables/ActivityOpenInfo.h'), encoding='utf-8') as f:
    KINDS = re.findall(r'column\("([A-Z]\w+)"', f.read())
# Those that open now and then; the rest of the columns is always open, too.
BY_RHYTHM = ('ActivityTeamShopping Race ActivityModeRace ActivityInstance ActivityStreakClimb CrossRiver TreasureHunting '
             'EndlessTreasure NewTreasure BattlePass StreakRank ActivityDungeon NoAdBundle ActivityWatchAds '
             'ActivityPreroundBuff ActivityTurnTable').split()
# Battle pass and dungeon are finished by hand through their server period. A calendar window of such a kind would
# never be finished and would hold up all later ones, so their cells stay empty; the server's schedule opens them.
SERVER_ONLY = {'BattlePass', 'ActivityDungeon'}
SERVER = {'Race': 8, 'BattlePass': 12, 'ActivityDungeon': 16, 'ActivityModeRace': 17, 'ActivityTeamShopping': 18,
          'ActivityInstance': 29}
# Days that periods of the server have gained, for example after a failure. The next one of the kind begins after them and keeps at least
# half of its days.
MORE_DAYS = {}      # ('BattlePass', dt.date(2026, 12, 1)): 5
TEAM_REWARDS = activity_rewards.club()  # category of a club treasure: reward set of its first box, the others follow
SEASONS = [1, 1, 5, 5, 1, 4, 4, 4, 5, 2, 1, 3]         # Activity_BPMainInfo id of each month

# A festival starts on the Friday before the week of its day. Type, day, length in days, name, background, its text.
FESTIVALS = [
    (3, (2, 14), 10, 'Valentine', 103, 'A balcony full of roses'),
    (1, (10, 31), 10, 'Halloween', 101, 'Pumpkins light the lane'),
    (2, (12, 25), 17, 'Xmas', 102, 'Snow, lights and gingerbread'),
]


def hour(day):
    return f'{day.year},{day.month},{day.day},0'


def monday(day):
    return day - day.weekday() * DAY


def festivals():
    """(start, end, festival) of all that touch the years; the end day no longer belongs to it."""
    found = []
    for year in range(YEARS[0] - 1, YEARS[-1] + 1):
        for f in FESTIVALS:
            start = monday(dt.date(year, *f[1])) - 3 * DAY
            if start + f[2] * DAY > FIRST:
                found.append((start, start + f[2] * DAY, f))
    return found


def journey_week(day):
    """The Monday of the week whose journey runs on this day, or ended the day before. Journeys begin on the Sunday before."""
    return monday(day + DAY)


def journeys(mondays):
    """One journey for each week: map (two weeks), dig, dungeon, with dungeons fixed at Halloween and Christmas."""
    feasts = {journey_week(dt.date(y, *d)) for y in YEARS for d in ((10, 31), (12, 25))}
    fixed = [i for i, m in enumerate(mondays) if m in feasts]
    week, plan = 0, []
    for stop in fixed + [len(mondays)]:
        gap = stop - week
        tail = {3: ['map', 'map', 'dig'], 0: ['dig', 'map', 'map', 'dig'], 1: ['map', 'map', 'dig', 'map', 'map'],
                2: ['map', 'map', 'dig', 'map', 'map', 'dig']}[gap % 4]
        if gap < len(tail):
            tail = ['dig', 'map', 'map'][:gap]
        plan += ['map', 'map', 'dig', 'dungeon'] * ((gap - len(tail)) // 4) + tail
        if stop < len(mondays):
            plan.append('dungeon')
        week = stop + 1
    return plan


def dungeon_of(week):
    if week == journey_week(dt.date(week.year, 10, 31)):
        return 4
    if week == journey_week(dt.date(week.year, 12, 25)):
        return 5
    return {3: 2, 4: 2, 5: 2, 7: 2, 9: 3, 10: 3, 11: 3}.get(week.month, 1)


def windows():
    """All windows of the years: (kind, first day, day after the last, category for the server)."""
    found, ends, more = [], {}, dict(MORE_DAYS)

    def add(kind, start, days, category=0):
        if kind in SERVER:
            days += more.pop((kind, start), 0)
            if ends.get(kind, start) > start + days * DAY / 2:
                sys.exit(f'MORE_DAYS would take more than half of the days from the {kind} of {start}')
        end, start = start + days * DAY, max(start, ends.get(kind, start))
        if start < end and end > FIRST and start <= LAST:
            found.append((kind, start, end, category))
            ends[kind] = end

    mondays, m = [], monday(FIRST)
    while m <= LAST:
        mondays.append(m)
        m += 7 * DAY
    plan, maps = journeys(mondays), 0
    feasts = festivals()
    for i, m in enumerate(mondays):
        if plan[i] == 'map' and (i == 0 or plan[i - 1] != 'map'):
            add('ActivityInstance', m - DAY, 13 if plan[i + 1:i + 2] == ['map'] else 6, maps % 3 + 1)
            maps += 1
        elif plan[i] == 'dig':
            add('TreasureHunting', m - DAY, 6)
        elif plan[i] == 'dungeon':
            add('ActivityDungeon', m - DAY, 6, dungeon_of(m))
        has_feast_chain = any(m == s + 3 * DAY for s, _, _ in feasts)
        # Each weekend has a race or the river. With a festival's chain, a race would be the eighth button on its side.
        race, river = (5, 2) if i % 4 < 2 and not has_feast_chain else (1, 5)     # days after Monday
        if i % 2 == 0:
            add('Race', m + race * DAY, 3)
            add('ActivityTeamShopping', m + 3 * DAY, 4, TEAM_REWARDS)
            add('ActivityStreakClimb', m + 4 * DAY, 3)
        else:
            add('ActivityModeRace', m + race * DAY, 3)
            add('StreakRank', m + 3 * DAY, 4)
        if has_feast_chain:                                           # in the festival's look
            add('EndlessTreasure', m + 4 * DAY, 3)
        elif i % 2 == 1 and not any(s <= m + 6 * DAY < e for s, e, _ in feasts):
            add('EndlessTreasure' if i % 4 == 1 else 'NewTreasure', m + 4 * DAY, 3)
        add('CrossRiver', m + river * DAY, 1)
        add('NoAdBundle', m + 5 * DAY, 2)
        add('ActivityWatchAds', m, 1)
        add('ActivityPreroundBuff', m + DAY, 1)
        add('ActivityTurnTable', m + 2 * DAY, 1)
        add('ActivityWatchAds', m + 3 * DAY, 1)
        add('ActivityPreroundBuff', m + 4 * DAY, 1)
        add('ActivityTurnTable', m + 5 * DAY, 2)
    for y in YEARS:
        for month in range(1, 13):
            start = dt.date(y, month, 1)
            add('BattlePass', start, ((start + 31 * DAY).replace(day=1) - start).days, SEASONS[month - 1])
    if more:
        sys.exit(f'MORE_DAYS: the server has no period with this kind and first day: {more}')
    for kind in (k for k in KINDS if k not in BY_RHYTHM):
        found.append((kind, FIRST, LAST + DAY, 0))
    return found


def main(folder):
    def write(name, columns, rows):
        path = os.path.abspath(os.path.join(folder, name))
        os.makedirs(os.path.dirname(path), exist_ok=True)
        sheets.write(path, columns, rows)

    all_windows = windows()
    cell = {}
    for kind, start, end, _ in all_windows:
        day = max(start, FIRST)
        while day < end and day <= LAST:
            assert (day, kind) not in cell, f'{kind} opens twice on {day}. Does BY_RHYTHM name it?'
            cell[day, kind] = f'{hour(start)}/{hour(end)}'
            day += DAY
    rows, day = [], FIRST
    while day <= LAST:
        rows.append([day.strftime('%Y%m%d'), day.year, day.month, day.day]
                    + ['' if k in SERVER_ONLY else cell.get((day, k), '') for k in KINDS])
        day += DAY
    columns = ['id', 'year', 'month', 'day'] + KINDS
    write('ActivityOpenInfo', columns, [r for r in rows if r[1] in TABLE_YEARS])
    for year in YEARS[len(TABLE_YEARS):]:
        write(f'later/ActivityOpenInfo.{year}', columns, [r for r in rows if r[1] == year])

    write('server/schedule', ['type', 'category', 'start', 'length', 'show_ad', 'cost_heart', 'exclude'],
          [[SERVER[k], c, hour(s), (e - s).days * 24, 0, 0, '']
           for k, s, e, c in sorted(all_windows, key=lambda w: (w[1], SERVER.get(w[0], 0))) if k in SERVER])

    # Two towers take turns: 1 by day, 2 under the stars. OpenInfo is the calendar's cell, letter for letter.
    towers = [w for w in all_windows if w[0] == 'ActivityStreakClimb']
    write('Activity_StreakClimbMInfo',
          ['id', 'activityID', 'OpenInfo', 'subTitleText', 'SkinType', 'HasCheckPoint', 'DescText'],
          [[n, n % 2 + 1, f'{hour(s)}/{hour(e)}', ['Sky Tower', 'Star Tower'][n % 2], n % 2, 1,
            'Each win takes you up a floor. Chest floors keep you safe.'] for n, (_, s, e, _) in enumerate(towers, 1)])

    # A theme period for each run, so that each run starts a fresh chain; the two looks take turns.
    for kind, table in (('EndlessTreasure', 'Activity_EndlessTreasureTheme'), ('NewTreasure', 'Activity_NewTreasureTheme')):
        runs = [w for w in all_windows if w[0] == kind]
        write(table, ['id', 'TimeRange', 'ThemeType'],
              [[n, '|'.join(str(x) for d in (s, e - DAY) for x in (d.year, d.month, d.day)), 2 - n % 2]
               for n, (_, s, e, _) in enumerate(runs, 1)])

    # Five rows a festival: 1 home background, 2 scene change, 3 level background, 4 offers, 5 treasure chain.
    columns = ('id FestivalType ModeType Duration Bundles BundlesType BundlesRange BundlesModel BGModelName Last CD level '
               'BGPic BGPicDesc BGTagStr ChangeScene').split()
    offers = {1: ('1|2|1|3', '1|2|4|6'), 2: ('1|2|1|2|3', '10|3|8|5|9'), 3: ('1|2|3', '7|12|6')}
    rows = []
    for start, end, (kind, _, _, name, picture, text) in festivals():
        for mode in range(1, 6):
            r = dict.fromkeys(columns, '')
            r.update(id=len(rows) + 1, FestivalType=kind, ModeType=mode, Duration=f'{hour(start)}/{hour(end)}')
            if mode == 1:
                r.update(BGPic=picture, BGPicDesc=text, BGTagStr='For a short time')
            elif mode == 2:
                r.update(ChangeScene=name)
            elif mode == 3:
                r.update(BGModelName='Room' + name, Last=3, CD=2, level=15)
            elif mode == 4:
                r.update(Bundles=offers[kind][0], BundlesType=offers[kind][1], BundlesRange='201|220')
            rows.append([r[c] for c in columns])
    write('FestivalInfo', columns, rows)

    # The daily calendar can be leafed back to January 2023; two years ahead keep it safe after the last year.
    months = [(y, m) for y in range(2023, YEARS[-1] + 3) for m in range(1, 13)]
    boxes = activity_rewards.months()
    write('DailyActivityReward', ['id', 'year', 'month', 'RewardSetID'],
          [[n, y, m, '|'.join(str(boxes[m % 3] + box) for box in range(4))] for n, (y, m) in enumerate(months, 1)])


if __name__ == '__main__':
    main(sys.argv[1])
