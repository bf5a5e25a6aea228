/*
 * Sets up the least content that packs without problems, in a temporary folder, and runs the
 * packing steps on it. A test first replaces or adds files with Write, then calls the step it is
 * about, which returns the problems or the names of the pictures. Each step collects its problems
 * afresh, but the folder and the output in it last until Dispose, so a second run meets what the
 * first one left.
 */
using Vantry.Packing;

namespace Vantry.Tests.Packing;

/// <summary>A small game content in a folder of its own, for one test.</summary>
internal sealed class Fixture : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry").FullName;

    public Fixture()
    {
        Directory.CreateDirectory(Path.Combine(m_Folder, "Tables/Maps"));
        Directory.CreateDirectory(Path.Combine(m_Folder, "Guides"));
        Write("Tables/GlobalConstant.json", """[{ "ItemIdRange": [200101, 659999] }]""");
        // {ID} is replaced by the row's own ID: row 200101 gets the Prefab "200101" and the
        // KeyName "Item/200101".
        Write("Tables/defaults.json", """{ "ItemDef": { "W": 1, "Prefab": "{ID}", "KeyName": "Item/{ID}" } }""");
        // Rules that the tests rely on for their messages. "levels", for instance, makes a gap in
        // the levels of one BuildID a fault, and "needed" forbids an empty UnlockConditions.
        Write(
            "Tables/checks.json",
            """
            {
                "things": { "ItemDef": ["CombosObj1", "Tap_Create"], "ItemNumGroup": ["ID"] },
                "assets": { "ItemDef": { "Prefab": "Item/{0}" } },
                "open": { "ItemDef": ["Tap_Create"] },
                "needed": { "FundReward": ["UnlockConditions"], "UnlimitPackList": ["TimeLimit"] },
                "filled": ["GlobalConstant.json", "Item.tsv"],
                "unique": { "ClothItem": ["SuitID", "Quality"] },
                "levels": { "BuildLevel": ["BuildID", "Level"] }
            }
            """
        );
        // The only text. A thing 200101 finds its name here, while 200102 is reported as having
        // none.
        Write("Texts/Item.tsv", "key\ten\tzh-Hans\tzh-Hant\tko\n200101\tDew\t露\t露\t이슬\n");
    }

    public string Output => Path.Combine(m_Folder, "output");

    /// <summary>
    /// Creates missing folders and overwrites, so a test can also replace a file the constructor
    /// wrote.
    /// </summary>
    public void Write(string file, string text)
    {
        string path = Path.Combine(m_Folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    public void Delete(string file) => File.Delete(Path.Combine(m_Folder, file));

    /// <summary>Packs tables and texts. The output is complete if there are no problems.</summary>
    public IReadOnlyList<string> Pack()
    {
        using var output = new Output(Output);
        var problems = new Problems();
        // Item/200101 is the one picture that counts as present, so the Prefab of any other item
        // is a fault.
        WorldBuilder.Build(m_Folder, ["Item/200101"], output, problems);
        if (problems.All.Count == 0)
        {
            // Skipped if there are problems, and then no resource list appears in a new output
            // folder.
            output.Finish();
        }

        return problems.All;
    }

    public IReadOnlyList<string> CheckPictures()
    {
        var problems = new Problems();
        PictureCheck.Run(m_Folder, problems);
        return problems.All;
    }

    /// <summary>Tells what neither the tables nor the code in a folder ask for.</summary>
    public IReadOnlyList<string> FindUnused(string code)
    {
        var problems = new Problems();
        new UnusedContent(m_Folder, m_Folder, Path.Combine(m_Folder, code)).Report(problems);
        return problems.All;
    }

    /// <summary>Draws the pictures and returns their names.</summary>
    public HashSet<string> DrawPictures()
    {
        using var output = new Output(Output);
        var names = PictureBuilder.Build(m_Folder, output);
        output.Finish();
        return names;
    }

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);
}
