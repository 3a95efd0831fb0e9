from tarvik._core import StepRun, StepRunException, StepRunState, generate_children_id
