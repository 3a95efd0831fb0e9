def all_successful(upstream_states):
    from .engine.state import Success

    return all(isinstance(state, Success) for state in upstream_states)
