"""Actions that the cloud writes from a user's words."""

from tarvik._core.cloud import (
    Action, ActionBoundBox, ActionContext, ActionDescription, ActionDescriptionsResponse, ActionIconInfo,
    ActionOperationItem, ActionOperationsResponse, ActionsOperation, ActionsResponse, Argument,
    PromptActionRefineResponse, Ref, RobotType,
)
