namespace Vantry.Config;

/// <summary>The rows of one table, in the order of its file.</summary>
public abstract class Table
{
    private protected Table(string file) => File = file;

    public string File { get; }

    internal abstract void ResolveRef(Tables tables);
}

public abstract class Table<TRow> : Table
    where TRow : BeanBase, IRecord<TRow>
{
    private readonly List<TRow> m_DataList = [];

    private protected Table(string file)
        : base(file) { }

    public List<TRow> DataList => m_DataList;
    public int Count => m_DataList.Count;

    internal override void ResolveRef(Tables tables)
    {
        foreach (var row in m_DataList)
        {
            row.ResolveRef(tables);
        }
    }

    private protected void Read(ReadOnlyMemory<byte> json, Action<TRow> onRow) =>
        TableReader.Read<TRow>(
            File,
            json,
            row =>
            {
                m_DataList.Add(row);
                onRow(row);
            }
        );

    /// <summary>Builds an index of the rows by one column or several. Throws if two rows have the same key.</summary>
    private protected Dictionary<TKey, TRow> Index<TKey>(Func<TRow, TKey> key, string columns)
        where TKey : notnull
    {
        Dictionary<TKey, TRow> rows = new(m_DataList.Count);
        for (int i = 0; i < m_DataList.Count; i++)
        {
            if (!rows.TryAdd(key(m_DataList[i]), m_DataList[i]))
            {
                throw DuplicateKeyError(key(m_DataList[i]), columns, $"{i + 1}");
            }
        }

        return rows;
    }

    private protected ConfigException DuplicateKeyError(object key, string columns, string row = "") =>
        new($"another row has {key} already.", File, row, columns);
}

/// <summary>A table whose rows are found by their first column.</summary>
public abstract class MapTable<TKey, TRow> : Table<TRow>
    where TKey : notnull
    where TRow : BeanBase, IRecord<TRow>
{
    private readonly Dictionary<TKey, TRow> m_DataMap = [];

    private protected MapTable(string file, ReadOnlyMemory<byte> json, Func<TRow, TKey> key, Action<BeanBase>? onDRLoaded)
        : base(file) =>
        Read(
            json,
            row =>
            {
                if (!m_DataMap.TryAdd(key(row), row))
                {
                    throw DuplicateKeyError(key(row), Schema.Row(typeof(TRow).Name).Columns[0].Key);
                }

                onDRLoaded?.Invoke(row);
            }
        );

    public Dictionary<TKey, TRow> DataMap => m_DataMap;

    public TRow this[TKey key] => Get(key);

    public TRow? GetOrDefault(TKey key) => m_DataMap.GetValueOrDefault(key);

    public TRow Get(TKey key) => GetOrDefault(key) ?? throw new KeyNotFoundException($"{File} has no row {key}.");
}

/// <summary>The table of one stage. It is also listed by its name, together with those of the other stages.</summary>
public abstract class NamedTable<TKey, TRow> : MapTable<TKey, TRow>
    where TKey : notnull
    where TRow : BeanBase, IRecord<TRow>
{
    private protected NamedTable(string file, ReadOnlyMemory<byte> json, Func<TRow, TKey> key, Action<BeanBase>? onDRLoaded)
        : base(file, json, key, onDRLoaded) { }

    public string GetName() => GetType().Name;

    internal override void ResolveRef(Tables tables)
    {
        base.ResolveRef(tables);
        tables.Merge(this);
    }
}

/// <summary>A table whose rows are found by two columns together.</summary>
public abstract class UnionTable<TRow> : Table<TRow>
    where TRow : BeanBase, IRecord<TRow>
{
    private readonly Dictionary<(int, int), TRow> m_DataMap;

    private protected UnionTable(
        string file,
        ReadOnlyMemory<byte> json,
        Func<TRow, (int, int)> key,
        string columns,
        Action<BeanBase>? onDRLoaded
    )
        : base(file)
    {
        Read(json, row => onDRLoaded?.Invoke(row));
        m_DataMap = Index(key, columns);
    }

    private protected TRow? Find((int, int) key) => m_DataMap.GetValueOrDefault(key);
}

/// <summary>A table whose rows are found by any of several columns.</summary>
public abstract class IndexTable<TRow> : Table<TRow>
    where TRow : BeanBase, IRecord<TRow>
{
    private protected IndexTable(string file, ReadOnlyMemory<byte> json, Action<BeanBase>? onDRLoaded)
        : base(file) => Read(json, row => onDRLoaded?.Invoke(row));
}

/// <summary>A table with exactly one row.</summary>
public abstract class SingleTable<TRow> : Table<TRow>
    where TRow : BeanBase, IRecord<TRow>
{
    private protected SingleTable(string file, ReadOnlyMemory<byte> json, Action<BeanBase>? onDRLoaded)
        : base(file)
    {
        Read(json, static _ => { });
        if (DataList.Count != 1)
        {
            throw new ConfigException("table mode=one, but size != 1", file);
        }

        onDRLoaded?.Invoke(Data);
    }

    public TRow Data => DataList[0];
}
