import pytest

import tarvik
from tarvik.core.constants.folder_constants import get_stats_run_metrics_file
from tarvik.core.utils.global_context import GlobalContext, UniquePriorityQueue, get_global_context
from tarvik.core.utils.metrics import MetricsStorage, ScenarioInfo, ScenarioRun, StepMetric
from tarvik.core.utils.steps.base import BaseStep
from tarvik.core.utils.steps import StepRun, StepRunState, StepsRunHandler


@pytest.fixture
def context(tmp_path, monkeypatch):
    monkeypatch.chdir(tmp_path)
    yield GlobalContext.new()
    GlobalContext.clear()
    assert get_global_context() is None


class Scenario:
    def __init__(self, context):
        self.context = context
        self.steps_run_handler = StepsRunHandler(context.metrics_storage)
        context.register_scenario(self)

    def close(self):
        self.context.unregister_scenario(self)


class Work:
    @tarvik.step
    def day(self, broken=False):
        """What a day brings."""
        self.task("letters")
        try:
            self.task("coffee", tarvik.StepWarningException("cold\udcff"))  # as names of files may be
        except tarvik.StepWarningException:
            pass
        if broken:
            self.task("press", KeyboardInterrupt())
        return "done"

    @tarvik.step(name="Task", description="One thing", metric=StepMetric(name="tasks", type="success_rate"))
    def task(self, what, trouble=None):
        assert tarvik.get_run_context().step.name == "Task"
        if trouble:
            raise trouble


def test_steps_are_recorded_with_how_they_ended(context):
    scenario = Scenario(context)
    assert context.scenario is scenario and Work().day() == "done"
    with pytest.raises(KeyboardInterrupt):
        Work().day(broken=True)
    run = tarvik.get_run_context()
    assert (run.scenario, run.step.name, run.error_step.id) == (scenario, "__root__", "1-2")
    root = scenario.steps_run_handler.root_step
    assert scenario.steps_run_handler.tree.splitlines() == [
        '[] "__root__" (1 \U0001F504) 1/2',
        '├── [1] "day" (3 ⚠️) 2/2',
        '│   ├── [1-1] "Task" (2 ✅)',
        "│   └── [1-2] \"Task\" (3 ⚠️) exp=StepWarningException('cold?')",
        "└── [2] \"day\" (4 ❌) 2/3 exp=KeyboardInterrupt('')",
        '    ├── [2-1] "Task" (2 ✅)',
        "    ├── [2-2] \"Task\" (3 ⚠️) exp=StepWarningException('cold?')",
        "    └── [2-3] \"Task\" (4 ❌) exp=KeyboardInterrupt('')",
    ]
    assert root.sub_steps[1].state == StepRunState.CRASHED and StepRun.model_validate_json(root.model_dump_json()) == root
    assert context.metrics_storage.output_additional_metrics == {"tasks": 0.8}
    assert Work.day.__doc__ == "What a day brings."


def test_steps_work_without_a_scenario(context):
    with pytest.warns(UserWarning, match="only while scenario is running") as caught:
        assert tarvik.step(lambda x: x + 1)(2) == 3
    assert caught[0].filename == __file__
    with pytest.raises(RuntimeError, match="no scenario is running"):
        tarvik.get_run_context()
    with pytest.raises(TypeError, match="`fn` must be callable"):
        tarvik.step("a name")


def test_the_context_closes_what_was_registered_in_its_order(context):
    closed = []

    class Service:
        def __init__(self, name, trouble=False):
            self.name, self.trouble = name, trouble

        def __repr__(self):
            return self.name

        def close(self):
            closed.append(self.name)
            if self.trouble:
                raise ValueError("stuck")

    a, b, c = Service("A"), Service("B", trouble=True), Service("C")
    for service, priority in ((a, 0), (b, 5), (c, 0), (a, 0)):
        context.register_service(service, priority)
    with pytest.raises(ValueError, match="Value A is already registered with different priority"):
        context.register_service(a, 1)
    scenario = Scenario(context)
    with pytest.raises(RuntimeError, match="Scenario is already set"):
        context.register_scenario(a)
    with pytest.raises(RuntimeError, match="different scenario, saved=.*Scenario object.*, given=A"):
        context.unregister_scenario(a)
    folder = context.tmp_folders.unique_folder
    with context:
        assert folder.is_dir()
    assert closed == ["B", "A", "C"] and context.scenario is None and not folder.exists()


def test_threads_may_use_the_context_at_once(script):
    assert script("""
        import sys, threading
        from tarvik.core.utils.global_context import GlobalContext

        sys.setswitchinterval(1e-6)
        context = GlobalContext.new()

        def register():
            for _ in range(5000):
                service = type("Service", (), {})()
                context.register_service(service)
                context.unregister_service(service)

        thread = threading.Thread(target=register)
        thread.start()
        while thread.is_alive():
            assert context.scenario is None
    """).returncode == 0


def test_a_flow_that_starts_after_the_import_names_the_run(script):
    assert script("""
        import tarvik._host
        from tarvik.core.constants.environment_constants import tarvik_run_id

        tarvik._host.flow_run_id = lambda: "run-17"
        print(tarvik_run_id())
    """).out == "run-17\n"


def test_times_keep_their_moment(script):
    run = script("""
        from datetime import datetime
        from zoneinfo import ZoneInfo
        from tarvik.core.utils.metrics import ScenarioInfo

        print(ScenarioInfo().start_time.utcoffset())
        again = datetime(2024, 10, 27, 2, 30, fold=1, tzinfo=ZoneInfo("Europe/Prague"))  # the clocks went back
        print(ScenarioInfo(start_time=again).start_time.utcoffset())
    """, TZ="Asia/Tokyo")
    assert run.out == "9:00:00\n1:00:00\n"


def test_priority_queue():
    queue = UniquePriorityQueue()
    for value, priority in (("a", 0), ("b", 5), ("c", 0), ("a", 0)):
        queue.add(value, priority)
    assert [queue.pop() for _ in range(len(queue))] == ["b", "a", "c"]
    with pytest.raises(IndexError, match="pop from empty UniquePriorityQueue"):
        queue.pop()


def test_metrics_add_up():
    one, two = MetricsStorage(cache_found=3, api_ocr_calls=1), MetricsStorage(api_ocr_calls=1, api_reader_pages=3)
    one.increment_additional_metric(StepMetric(name="doors"), ValueError())
    total = one + two
    assert (one.cache_usage, total.actions_used, total.additional_metrics["doors"].total_count) == (0.75, 32, 1)
    with pytest.raises(AttributeError, match="is a copy out of its owner"):
        total.additional_metrics["doors"].increase_total()
    total += one
    assert total.cache_found == 6 and one.cache_found == 3 and total.additional_metrics["doors"].total_count == 2


def test_statistics_are_read_back(tmp_path):
    info = ScenarioInfo(script_name="invoices")
    info.metrics.email_sent += 2
    info.set_end_time()
    get_stats_run_metrics_file(tmp_path).write_text(info.model_dump_json(indent=2))
    run = ScenarioRun.load_from_stats_folder(tmp_path)
    assert run.scenario_info == info and run.step_run is None and "email_sent" in info.as_pretty_table()
    with pytest.raises(FileNotFoundError, match="Metrics file not found: "):
        ScenarioRun.load_from_stats_folder(tmp_path / "missing")


def test_a_tree_of_step_runs_can_be_built_by_hand():
    step = BaseStep("log in", "as a clerk", None)
    run = StepRun.start(step, "1")
    inner = StepRun.start(step, "1-1").finish(ValueError("no such door"))
    run.add_sub_step(inner)
    assert run.finish() is run and run.state == inner.state == StepRunState.CRASHED
    assert (run.name, run.description, run.sub_steps[0].exception.type) == ("log in", "as a clerk", "ValueError")


def test_a_mistake_in_the_environment_is_a_value_error(script):
    run = script("""
        try:
            import tarvik
        except ValueError as error:
            print(error)
    """, TARVIK_DEBUG="yes")
    assert "TARVIK_DEBUG" in run.out and "'yes'" in run.out, run.err
