using System.Diagnostics;
using Vantry.Config;
using Vantry.Packing;

if (args is not [var content, var folder])
{
    Console.WriteLine("Pack CONTENT OUTPUT   turns the content that people edit into the files that the game loads");
    return 1;
}
var watch = Stopwatch.StartNew();
var output = new Output(folder);
var problems = new Problems();
var pictures = PictureBuilder.Build(content, output);
foreach (string kind in (ReadOnlySpan<string>)["Sounds", "Music"])
{
    foreach (string file in Directory.EnumerateFiles(Path.Combine(content, kind)))
    {
        output.Write($"Assets/GameMain/{kind}/{Path.GetFileName(file)}", File.ReadAllBytes(file));
    }
}
output.Write("Effects.json", File.ReadAllBytes(Path.Combine(content, "Effects.json")));
var texts = new TextBuilder(Path.Combine(content, "Texts"), problems);
texts.Write(output);
string tableFolder = Path.Combine(content, "Tables");
var checks = new RowChecks(tableFolder, problems);
new TableBuilder(tableFolder, problems).Build(output, checks);
if (problems.Count == 0)
{
    try
    {
        // The game's own reader has the last word.
        var tables = new Tables(file => output.Read($"{TableBuilder.Output}Json/{file}.json"));
        checks.Finish(tables, texts, pictures);
    }
    catch (ConfigException error)
    {
        problems.Add(error.File, error.Message);
    }
}
if (problems.Count > 0)
{
    problems.Print();
    return 1;
}
output.Finish();
Console.WriteLine($"Content packed in {watch.ElapsedMilliseconds} ms.");
return 0;
