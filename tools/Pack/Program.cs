using System.Diagnostics;
using Vantry.Packing;

var problems = new Problems();
if (args is [_, _, var code])
{
    new UnusedContent(args[0], args[1], code).Report(problems);
    return Tell();
}
if (args is not [var content, var folder])
{
    Console.WriteLine(
        """
        Pack CONTENT OUTPUT        turns the content that people edit into the files that the game loads
        Pack CONTENT OUTPUT CODE   tells what lies in the content although nobody asks for it
        """
    );
    return 1;
}
var watch = Stopwatch.StartNew();
using var output = new Output(folder);
PictureCheck.Run(content, problems);
byte[] effects = File.ReadAllBytes(Path.Combine(content, "Effects.json"));
var effectList = EffectCheck.Read(effects, problems);
if (problems.All.Count > 0)
{
    return Tell();
}
var assets = PictureBuilder.Build(content, output);
foreach (string kind in (ReadOnlySpan<string>)["Sounds", "Music"])
{
    foreach (string file in Directory.EnumerateFiles(Path.Combine(content, kind), "*.ogg"))
    {
        assets.Add($"{kind}/{Path.GetFileNameWithoutExtension(file)}");
        byte[] sound = File.ReadAllBytes(file);
        if (!sound.AsSpan().StartsWith("OggS"u8))
        {
            problems.Add($"{kind}/{Path.GetFileName(file)}", "this is no Ogg file.");
        }

        output.Write($"Assets/GameMain/{kind}/{Path.GetFileName(file)}", sound);
    }
}
output.Write("Assets/GameMain/SensitiveWords/sensitive.txt", File.ReadAllBytes(Path.Combine(content, "SensitiveWords/sensitive.txt")));
EffectCheck.Run(effectList, assets, problems);
output.Write("Effects.json", effects);
WorldBuilder.Build(content, assets, output, problems);
if (problems.All.Count > 0)
{
    return Tell();
}
output.Finish();
if (Emojis.AreMissing)
{
    string undrawn = Fonts.Emoji.IsEmoji ? Emojis.Undrawn : "all their emoji";
    if (undrawn != "")
    {
        Console.WriteLine($"Pack : warning EMOJI: Pictures lack {undrawn}, for no font here has them. Noto Color Emoji does.");
    }

    // A newer font may be installed later, so the next build has to look again.
    File.SetLastWriteTimeUtc(Path.Combine(folder, ResourceList.FileName), DateTime.UnixEpoch);
}
Console.WriteLine($"Content packed in {watch.ElapsedMilliseconds} ms.");
return 0;

int Tell()
{
    foreach (string problem in problems.All)
    {
        Console.Error.WriteLine(problem);
    }

    return problems.All.Count > 0 ? 1 : 0;
}
