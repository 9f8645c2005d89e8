#!/usr/bin/env python3
"""Prints why the last test run has failed, with the lines of the tests: failures.py FOLDER_WITH_SUMMARY_AND_LOG"""
import re
import sys

folder = sys.argv[1]


def read(name):
    return open(f'{folder}/{name}', encoding='utf-8', errors='replace').read()


log = read('Temporary/LastTest.log')
reasons = dict(re.findall(r'^\s+\d+ - (\S+) \((.+)\)$', read('Summary.log'), re.M))     # Failed, Timeout, SEGFAULT...
for block in re.split(r'^\d+/\d+ Testing: ', log, flags=re.M)[1:]:
    name, _, rest = block.partition('\n')
    if name not in reasons:
        continue
    lines = rest.partition('Output:\n')[2].partition('<end of output>')[0].lstrip('-\n').splitlines()
    print(f'\n==== {name}: {reasons[name]}')
    running, titled, shown, wanted = '', False, False, False
    for line in lines:
        if line.startswith('[ RUN      ]'):
            running, titled = line[13:], False
        elif re.match(r'\[ +(OK|FAILED|SKIPPED) +\]', line):
            running = ''
        if re.match(r'(\S+:\d+|unknown file): Failure', line):
            if running and not titled:
                print(f'{running}:')
            titled, shown, wanted = True, True, True
        elif not line or line.startswith('['):
            wanted = False
        if wanted:
            print('  ' + line)
    if running or not shown:    # it crashed, ran out of time, or is no gtest program
        found = [i for i, line in enumerate(lines) if re.search(r'runtime error: |ERROR: \w+Sanitizer', line)]
        if running:
            print(f'{running} did not end:')
        print('  ' + '\n  '.join(lines[found[0]:found[0] + 20] if found else lines[-20:]))
print(f'\nThe whole output is in {folder}/Temporary/LastTest.log')
