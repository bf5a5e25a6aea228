/*
 * Runs inside the compiler: gathers the additional .txt files as schema texts and the .json files
 * as table data, then adds generated C# to the compilation. SchemaReader parses the texts, and
 * EnumWriter, RowWriter, TableWriter and NameWriter turn the parsed schema into source strings.
 * The .json files are read only for the name constants; all other output depends on the schema
 * alone.
 */
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Microsoft.CodeAnalysis;
using Vantry.Config;

namespace Vantry.Generator;

/// <summary>Turns the schema's text files into enumerations, records, rows, tables and the registry of all tables, and the names of rows into constants.</summary>
[Generator]
public sealed class ConfigGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var files = context
            .AdditionalTextsProvider.Where(file => Path.GetExtension(file.Path) == ".txt")
            .Select(
                (file, cancel) =>
                    new KeyValuePair<string, string>(Path.GetFileNameWithoutExtension(file.Path), file.GetText(cancel)!.ToString())
            )
            .Collect();
        var content = context.AdditionalTextsProvider.Where(file => Path.GetExtension(file.Path) == ".json").Collect();
        context.RegisterSourceOutput(
            files.Combine(content),
            (output, input) =>
            {
                var (schemas, tableFiles) = input;
                var texts = schemas.ToDictionary(file => file.Key, file => file.Value);
                // Five texts are looked up by file name below, so with fewer files at least one
                // key must be missing. Generation then stops without output instead of throwing.
                if (texts.Count < 5)
                {
                    return;
                }

                var enums = SchemaReader.Enums(texts["enums"]);
                var beans = SchemaReader.Rows(texts["beans"]);
                var rows = SchemaReader.Rows(texts["rows"]);
                var tables = SchemaReader.Tables(texts["tables"]);
                output.AddSource("Enums.g.cs", EnumWriter.Write(enums));
                // One writer serves beans and rows, since both may contain beans and refer to
                // tables.
                var writer = new RowWriter(beans, tables);
                output.AddSource("Beans.g.cs", writer.Write(beans));
                output.AddSource("Rows.g.cs", writer.Write(rows));
                output.AddSource("Tables.g.cs", TableWriter.Write(tables, rows));
                foreach (var names in SchemaReader.Names(texts["names"]))
                {
                    // The schema's table name must equal a .json file's name without its
                    // extension, or First throws.
                    var table = tableFiles.First(file => Path.GetFileNameWithoutExtension(file.Path) == names.Table);
                    output.AddSource($"{names.ClassName}.g.cs", NameWriter.Write(names, table.GetText()!.ToString()));
                }
            }
        );
    }
}
