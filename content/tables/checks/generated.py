"""The tables that scripts of generate/ write hold what the scripts would write today."""
import filecmp, glob, os, shutil, subprocess, sys, tempfile

CONTENT = os.path.join(os.path.dirname(os.path.realpath(__file__)), '..', '..')


def check(tables):
    findings = []
    with tempfile.TemporaryDirectory() as copy:
        for folder in ('tables', 'levels', 'goods'):
            shutil.copytree(os.path.join(CONTENT, folder), os.path.join(copy, folder))
        for script in ('goods.py', 'levels.py', 'activity_rewards.py', 'offers.py', 'player_names.py'):
            run = subprocess.run([sys.executable, os.path.join(copy, 'tables', 'generate', script)], capture_output=True, text=True)
            if run.returncode:
                findings.append((f'generate/{script}', None, None, 'stopped: ' + (run.stderr.strip().splitlines() or ['without a word'])[-1]))
                continue
            for path in glob.glob(os.path.join(copy, 'tables', '*.csv')):
                name = os.path.basename(path)
                if not filecmp.cmp(path, os.path.join(CONTENT, 'tables', name), shallow=False):
                    findings.append((name[:-4], None, None, f'generate/{script} writes it differently; run the script'))
                    shutil.copy(os.path.join(CONTENT, 'tables', name), path)
    return findings
