from tarvik._core.cloud import LLMUsage, Variable, VarReference
