// dotnet run           makes every sound and song, and lists them; warns of wrong notes. Needs oggenc (vorbis-tools).
// dotnet run fog merge makes only those whose names begin so
using System.Collections.Concurrent;

var songs = Songs.All(File.ReadAllText("songs.txt"));
foreach (var fault in songs.SelectMany(Songs.Check))
{
    Console.WriteLine(fault);
}

bool Wanted(string name) => args.Length == 0 || args.Any(name.StartsWith);
var rows = new ConcurrentBag<(string Folder, int Id, string Row)>();

Parallel.ForEach(
    songs.Where(song => Wanted(song.Name)),
    song =>
    {
        Sound.Seed(song.Name);
        var mix = Array.ConvertAll(Band.RenderSong(song), side => new Sound(side).FilterBand(45, 8500).Samples);
        var (folder, lufs) = song.Kind == "music" ? ("Music", -20) : ("Sounds", -16);
        Finish(folder, song.Id, song.Name, song.Use, mix, lufs, quality: 0);
    }
);
Parallel.ForEach(
    Recipes.All.Where(recipe => Wanted(recipe.File)),
    recipe =>
    {
        Sound.Seed(recipe.File);
        var sound = recipe.Make();
        if (recipe.Room > 0)
        {
            sound += new Sound(Studio.CreateReverb([.. sound.Samples, .. new float[Sound.SampleRate]], .7, 1)[0]) * recipe.Room;
        }

        sound = recipe.Loop > 0 ? sound.Loop(recipe.Loop).FilterBand(90, 7000) : sound.FilterBand(90, 7000).Trim();
        Finish("Sounds", recipe.Id, recipe.File, recipe.Use, [sound.Samples], recipe.Lufs, quality: recipe.Loop > 0 ? -1 : 2);
    }
);
foreach (var row in rows.Order())
{
    Console.WriteLine(row.Row);
}

void Finish(string folder, int id, string name, string use, float[][] channels, double lufs, double quality)
{
    double window = folder == "Music" ? 1000 : .4;
    double gain = Math.Pow(10, (lufs - Studio.Loudness(channels, window)) / 20);
    foreach (var channel in channels)
    {
        for (int i = 0; i < channel.Length; i++)
        {
            channel[i] = Studio.SoftClip(channel[i] * gain);
        }
    }

    Directory.CreateDirectory($"../../content/{folder}");
    Studio.WriteOgg($"../../content/{folder}/{name}.ogg", channels, quality);
    rows.Add(
        (
            folder,
            id,
            $"{id}\t{folder}/{name}.ogg\t{use}\t{(double)channels[0].Length / Sound.SampleRate:0.00}\t{Studio.Loudness(channels, window):0.0}"
        )
    );
}
