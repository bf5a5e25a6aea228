using Vantry.Workbench;

if (args is not [var command, .. var rest] || !Commands.All.TryGetValue(command, out var run))
{
    Console.WriteLine("""
        draw NAME [FILE.png] [WIDTHxHEIGHT]   a gallery page, form or map as a picture; without NAME all names
        show NAME                             the page in a window
        """);
    return 1;
}
return run(rest);
