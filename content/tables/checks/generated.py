"""The tables that scripts of generate/ write hold what the scripts would write today."""
import csv, glob, os, shutil, subprocess, sys, tempfile

CONTENT = os.path.join(os.path.dirname(os.path.realpath(__file__)), '..', '..')


def cells(path):
    with open(path, encoding='utf-8-sig', newline='') as f:     # spreadsheet programs write a mark and other line ends
        return list(csv.reader(f))


def check(tables):
    findings = []
    with tempfile.TemporaryDirectory() as copy:
        for folder in ('tables', 'levels', 'goods'):
            shutil.copytree(os.path.join(CONTENT, folder), os.path.join(copy, folder), ignore=shutil.ignore_patterns('.*'))
        for script in ('goods.py', 'levels.py', 'activity_rewards.py', 'offers.py', 'player_names.py'):
            run = subprocess.run([sys.executable, os.path.join(copy, 'tables', 'generate', script)], capture_output=True, text=True)
            if run.returncode:
                findings.append((f'generate/{script}', None, None, 'stopped: ' + (run.stderr.strip().splitlines() or ['without a word'])[-1]))
                continue
            for path in glob.glob(os.path.join(copy, 'tables', '*.csv')):
                name = os.path.basename(path)
                if cells(path) != cells(os.path.join(CONTENT, 'tables', name)):
                    findings.append((name[:-4], None, None, f'is written by generate/{script}: make changes there or in what it reads, then run it'))
                    shutil.copy(os.path.join(CONTENT, 'tables', name), path)
    return findings
