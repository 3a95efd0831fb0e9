from tarvik._core.cloud import Expression, ExpressionRequest, ExpressionsResponse, FunctionName
