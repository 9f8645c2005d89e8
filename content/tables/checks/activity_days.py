"""The calendar: a row for every day, windows that agree with each other and with the server's schedule, and never more
than seven buttons on a side of the home screen."""
import datetime as dt
import functools
from check import note

SERVER = {8: 'Race', 12: 'BattlePass', 16: 'ActivityDungeon', 17: 'ActivityModeRace', 18: 'ActivityTeamShopping', 29: 'ActivityInstance'}
SERVER_ONLY = ('BattlePass', 'ActivityDungeon')                       # finished by hand through the server's period only


@functools.lru_cache(maxsize=None)
def moment(text):
    y, m, d, h = (int(x) for x in text.split(','))
    return dt.datetime(y, m, d) + dt.timedelta(hours=h)


def check(tables):
    findings, calendar = [], tables['ActivityOpenInfo']
    kinds = calendar.columns[4:]
    windows = {}                                                      # kind -> {(start, end)}

    def bad(row, column, text, table='ActivityOpenInfo'):
        findings.append((table, row, column, text))

    previous = None
    for r in calendar.rows:
        day = dt.datetime(int(r['year']), int(r['month']), int(r['day']))
        if r['id'] != day.strftime('%Y%m%d'):
            bad(r['id'], 'id', 'is not the date of the row')
        if previous and day - previous != dt.timedelta(days=1):
            bad(r['id'], 'day', f'follows {previous:%Y-%m-%d}')
        previous = day
        for kind in kinds:
            if not r[kind]:
                continue
            start, end = (moment(x) for x in r[kind].split('/'))
            if not start <= day < end:
                bad(r['id'], kind, 'window does not cover its day')
            windows.setdefault(kind, set()).add((start, end))
    for kind, spans in windows.items():
        spans = sorted(spans)
        for (_, end), (start, _) in zip(spans, spans[1:]):
            if start < end:
                bad(f'{start:%Y%m%d}', kind, 'window begins before the last one ends')
        if kind in SERVER_ONLY:
            bad(None, kind, 'must stay empty: a calendar window of this kind is never finished')
        for start, end in spans:
            day = max(start, moment(f"{calendar.rows[0]['year']},1,1,0"))
            while day < end and f'{day:%Y%m%d}' in calendar.by_id:
                if not calendar.by_id[f'{day:%Y%m%d}'][kind]:
                    bad(f'{day:%Y%m%d}', kind, 'is empty inside a window')
                day += dt.timedelta(days=1)

    # The server's periods: same windows as the calendar, none overlapping within a kind.
    periods = {}
    for r in tables['schedule'].rows:
        kind = SERVER.get(int(r['type']))
        if not kind:
            bad(r['start'], 'type', f"{r['type']} is not a server kind", 'schedule')
            continue
        start = moment(r['start'])
        periods.setdefault(kind, []).append((start, start + dt.timedelta(hours=int(r['length']))))
    for kind, spans in periods.items():
        for (_, end), (start, _) in zip(spans, spans[1:]):
            if start < end:
                bad(f'{start}', 'start', f'{kind} begins before the last one ends', 'schedule')
        if kind not in SERVER_ONLY and set(spans) != windows.get(kind):
            bad(None, 'start', f'periods of {kind} differ from the calendar', 'schedule')
    windows.update({k: set(periods[k]) for k in SERVER_ONLY if k in periods})

    # A tower season for each window, found by the text of the calendar's cell.
    towers = {r['OpenInfo'] for r in tables['Activity_StreakClimbMInfo'].rows}
    for cell in {r['ActivityStreakClimb'] for r in calendar.rows} - {''} - towers:
        bad(None, 'OpenInfo', f'no tower season for {cell}', 'Activity_StreakClimbMInfo')

    # Buttons. Worst case of a day: all unlocked, league of the week before not yet closed, level chest in the player's group.
    ids = {r['name']: r['id'] for r in tables['ActivityUnlockInfo'].rows}
    place = tables['Activity_UIPositionInfo'].by_id
    tasks = {int(r['dayOfWeekEnum'] or 0) for r in tables['DayOfWeekInfo'].rows if int(r['LevelNum'] or 0)}
    feasts = [tuple(moment(x) for x in r['Duration'].split('/')) for r in tables['FestivalInfo'].rows if r['ModeType'] == '4']
    most, total, days, quiet, hidden = [0, 0], [0, 0], 0, [], {}
    running = {k: {s + dt.timedelta(days=n) for s, e in spans for n in range((e - s).days)} for k, spans in windows.items()}
    for r in calendar.rows:
        day = dt.datetime(int(r['year']), int(r['month']), int(r['day']))
        open_ = {k for k, its_days in running.items() if day in its_days} | ids.keys() - set(kinds)    # without a column: always open
        if day - dt.timedelta(days=1) in running['StreakRank']:
            open_.add('StreakRank')
        if (day.weekday() + 1) % 7 not in tasks:
            open_.discard('DayOfWeek')
        if not any(s <= day < e + dt.timedelta(days=2) for s, e in feasts):
            open_.discard('ActivityFestival')
        open_ -= {'NewPlayerBundle'}                                  # limited gifts start after it
        if 'NoAdBundle' in open_:
            open_.discard('NoAd')                                     # one of the two has a button
        shown = [place[i] for kind, i in ids.items() if kind in open_ and i in place]
        for s in (0, 1):
            side = sorted((p for p in shown if (p['leftRight'] or '0') == str(s)), key=lambda p: int(p['Rank'] or 0))
            most[s], total[s] = max(most[s], len(side)), total[s] + len(side)
            for p in side[7:]:
                hidden.setdefault(p['id'], []).append(r['id'])
        days += 1
        contests = {'Race', 'ActivityModeRace', 'CrossRiver'}
        if day.weekday() != 5:                                        # Saturdays have one of these for who plays only at weekends
            contests |= {'ActivityTeamShopping', 'StreakRank'}
        if day.weekday() > 1 and not open_ & contests:                # a week may begin with a rest
            quiet.append(r['id'])
    note(f'buttons: left {total[0] / days:.1f} on average, at most {most[0]}; right {total[1] / days:.1f}, at most {most[1]}')
    for button, its_days in hidden.items():
        bad(button, 'Rank', f'no place on {len(its_days)} days, first on {", ".join(its_days[:3])} (check.py -v names all): a side shows seven buttons, '
            'by Rank. Change ranks or sides, or open an activity on fewer days', 'Activity_UIPositionInfo')
        note(f"  {place[button]['name']} has no place on {' '.join(its_days)}")
    if quiet:
        bad(quiet[0], None, f'{len(quiet)} days without a contest')
    return findings
