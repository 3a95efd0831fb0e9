from tarvik._powershell import ShellCommands
