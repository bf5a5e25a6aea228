using Vantry.Workbench;

if (args is not [var command, .. var rest] || !Commands.All.TryGetValue(command, out var run))
{
    Console.WriteLine("""
        draw NAME [FILE.png] [WIDTHxHEIGHT]   a gallery page, form or map as a picture; without NAME all names
        show NAME                             the page in a window
        drive SCRIPT [--window]               plays the game by a script; without SCRIPT its words
        bench                                 the figures of the budgets, in a window where there is a screen
        """);
    return 1;
}
return run(rest);
