#!/usr/bin/env python3
"""Prints the failed expectations of the last test run, with their lines: failures.py LastTest.log"""
import re
import sys

log = open(sys.argv[1], encoding='utf-8', errors='replace').read()
for block in re.split(r'^\d+/\d+ Testing: ', log, flags=re.M)[1:]:
    name, _, rest = block.partition('\n')
    output = rest.partition('Output:\n')[2].partition('<end of output>')[0].lstrip('-\n')
    if not re.search(r'^Test Fail', rest, re.M):
        continue
    print(f'\n==== {name}')
    test, shown, wanted = '', False, False
    for line in output.splitlines():
        if line.startswith('[ RUN      ]'):
            test = line[13:]
        if re.match(r'\S+:\d+: Failure', line):
            if test:
                print(f'{test}:')
            test, shown, wanted = '', True, True
        elif not line or line.startswith('['):
            wanted = False
        if wanted:
            print('  ' + line)
    if not shown:   # it crashed, ran out of time, or is no gtest program
        print('  ' + '\n  '.join(output.splitlines()[-20:]))
print(f'\nThe whole output is in {sys.argv[1]}')
