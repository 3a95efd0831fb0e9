from tarvik._core import BaseRobot, process_many_list_return_value
