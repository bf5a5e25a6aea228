using System.Diagnostics;
using Vantry.Packing;

var watch = Stopwatch.StartNew();
string content = args[0], output = args[1];
PictureBuilder.Build(content, (file, bytes) =>
{
    string path = Path.Combine(output, file);
    Directory.CreateDirectory(Path.GetDirectoryName(path)!);
    File.WriteAllBytes(path, bytes);
});
Console.WriteLine($"{watch.ElapsedMilliseconds} ms");
return 0;
