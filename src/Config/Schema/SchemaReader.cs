#nullable enable
using System;
using System.Collections.Generic;
using System.Linq;

namespace Vantry.Config
{
    /// <summary>Reads the text files of the schema. The source generator compiles this file too, so it uses only what is available there.</summary>
    internal static class SchemaReader
    {
        public static List<TableSchema> Tables(string text)
        {
            var tables = new List<TableSchema>();
            foreach (string line in Lines(text))
            {
                string[] words = Words(line);
                tables.Add(new TableSchema(words[0], words[1], words[2], words.Skip(3).ToArray()));
            }

            return tables;
        }

        public static List<RowSchema> Rows(string text)
        {
            var rows = new List<RowSchema>();
            foreach (string line in Lines(text))
            {
                if (line[0] != ' ')
                {
                    rows.Add(new RowSchema(line));
                    continue;
                }

                string[] words = Words(line);
                string[] names = words[0].Split('=');
                string? reference = words.Length > 2 ? words[3] : null;
                rows[rows.Count - 1]
                    .Columns.Add(
                        new ColumnSchema(
                            names[0],
                            names[names.Length - 1],
                            words[1].TrimEnd('?'),
                            words[1].EndsWith("?", StringComparison.Ordinal),
                            reference
                        )
                    );
            }

            return rows;
        }

        public static List<KeyValuePair<string, List<KeyValuePair<string, int>>>> Enums(string text)
        {
            var enums = new List<KeyValuePair<string, List<KeyValuePair<string, int>>>>();
            foreach (string line in Lines(text))
            {
                if (line[0] != ' ')
                {
                    enums.Add(new KeyValuePair<string, List<KeyValuePair<string, int>>>(line, new List<KeyValuePair<string, int>>()));
                    continue;
                }

                string[] words = Words(line);
                enums[enums.Count - 1].Value.Add(new KeyValuePair<string, int>(words[0], int.Parse(words[2])));
            }

            return enums;
        }

        public static List<NameSchema> Names(string text) =>
            Lines(text).Select(Words).Select(words => new NameSchema(words[0], words[1], words[2], words.Contains("text"))).ToList();

        private static IEnumerable<string> Lines(string text) =>
            text.Split('\n').Select(line => line.TrimEnd()).Where(line => line.Length > 0 && line[0] != '#');

        private static string[] Words(string line) => line.Split(new[] { ' ' }, StringSplitOptions.RemoveEmptyEntries);
    }

    /// <summary>A table: its file, its kind, the class of its rows, and the columns that are its keys.</summary>
    public sealed class TableSchema
    {
        internal TableSchema(string file, string kind, string row, string[] keys)
        {
            File = file;
            Kind = kind;
            Row = row;
            Keys = keys;
        }

        public string File { get; }
        public string Kind { get; }
        public string Row { get; }

        /// <summary>Empty if the first column is the key.</summary>
        public string[] Keys { get; }

        public string ClassName => File == "GardenMap" ? "DTMap" : "DT" + File;
    }

    /// <summary>A class with the ids of a table's rows, and the key that names a row there.</summary>
    internal sealed class NameSchema
    {
        public NameSchema(string className, string table, string key, bool areTexts)
        {
            ClassName = className;
            Table = table;
            Key = key;
            AreTexts = areTexts;
        }

        public string ClassName { get; }
        public string Table { get; }
        public string Key { get; }
        public bool AreTexts { get; }
    }

    /// <summary>The columns of a row or of a record inside rows.</summary>
    public sealed class RowSchema
    {
        internal RowSchema(string name) => Name = name;

        public string Name { get; }
        public List<ColumnSchema> Columns { get; } = new List<ColumnSchema>();
    }

    public sealed class ColumnSchema
    {
        internal ColumnSchema(string key, string field, string type, bool isOptional, string? reference)
        {
            Key = key;
            Field = field;
            Type = type;
            IsOptional = isOptional;
            Reference = reference;
        }

        /// <summary>The column's name in the files.</summary>
        public string Key { get; }

        /// <summary>The column's name in the row class.</summary>
        public string Field { get; }

        /// <summary>The column's type, such as "int", "Quality", "List&lt;ItemNumGroup&gt;".</summary>
        public string Type { get; }

        public bool IsOptional { get; }

        /// <summary>The table whose ids the column holds, or null.</summary>
        public string? Reference { get; }
    }
}
