namespace Vantry.Config;

/// <summary>The rows of one table, in the order of its file.</summary>
public abstract class Table
{
    protected private Table(string file) => File = file;

    public string File { get; }
    public abstract int Count { get; }

    internal abstract void ResolveRef(Tables tables);
}

public abstract class Table<TRow> : Table where TRow : BeanBase, IRecord<TRow>
{
    private readonly List<TRow> m_DataList = [];

    protected private Table(string file) : base(file)
    {
    }

    public List<TRow> DataList => m_DataList;
    public override int Count => m_DataList.Count;

    internal override void ResolveRef(Tables tables)
    {
        foreach (var row in m_DataList)
        {
            row.ResolveRef(tables);
        }
    }

    protected private void Read(ReadOnlyMemory<byte> json, Action<TRow> onRow) => TableReader.Read<TRow>(File, json, row =>
    {
        m_DataList.Add(row);
        onRow(row);
    });

    protected private static void AddOnce<TKey>(Dictionary<TKey, TRow> rows, TKey key, TRow row, string file, string column = "") where TKey : notnull
    {
        if (!rows.TryAdd(key, row))
        {
            throw new ConfigException($"another row has the key {key} already.", file, column: column);
        }
    }
}

/// <summary>Rows found by their first column.</summary>
public abstract class MapTable<TKey, TRow> : Table<TRow> where TKey : notnull where TRow : BeanBase, IRecord<TRow>
{
    private readonly Dictionary<TKey, TRow> m_DataMap = [];

    protected private MapTable(string file, ReadOnlyMemory<byte> json, Func<TRow, TKey> key, Action<BeanBase>? onDRLoaded) : base(file) => Read(json, row =>
    {
        AddOnce(m_DataMap, key(row), row, file);
        onDRLoaded?.Invoke(row);
    });

    public Dictionary<TKey, TRow> DataMap => m_DataMap;

    public TRow? GetOrDefault(TKey key) => m_DataMap.GetValueOrDefault(key);
    public TRow Get(TKey key) => m_DataMap[key];
    public TRow this[TKey key] => m_DataMap[key];
}

/// <summary>A table of one stage level, which also stands in a dictionary of its family under its name.</summary>
public abstract class NamedTable<TKey, TRow> : MapTable<TKey, TRow> where TKey : notnull where TRow : BeanBase, IRecord<TRow>
{
    protected private NamedTable(string file, ReadOnlyMemory<byte> json, Func<TRow, TKey> key, Action<BeanBase>? onDRLoaded) : base(file, json, key, onDRLoaded)
    {
    }

    public string GetName() => GetType().Name;

    internal override void ResolveRef(Tables tables)
    {
        base.ResolveRef(tables);
        tables.Merge(this);
    }
}

/// <summary>Rows found by two columns.</summary>
public abstract class UnionTable<TRow> : Table<TRow> where TRow : BeanBase, IRecord<TRow>
{
    private readonly Dictionary<(int, int), TRow> m_DataMap = [];

    protected private UnionTable(string file, ReadOnlyMemory<byte> json, Func<TRow, (int, int)> key, Action<BeanBase>? onDRLoaded) : base(file)
    {
        Read(json, row => onDRLoaded?.Invoke(row));
        foreach (var row in DataList)
        {
            AddOnce(m_DataMap, key(row), row, file);
        }
    }

    protected private TRow? Find((int, int) key) => m_DataMap.GetValueOrDefault(key);
}

/// <summary>Rows found by several columns, each by itself.</summary>
public abstract class IndexTable<TRow> : Table<TRow> where TRow : BeanBase, IRecord<TRow>
{
    protected private IndexTable(string file, ReadOnlyMemory<byte> json, Action<BeanBase>? onDRLoaded) : base(file) => Read(json, row => onDRLoaded?.Invoke(row));

    protected private Dictionary<TKey, TRow> Index<TKey>(Func<TRow, TKey> key, string column) where TKey : notnull
    {
        Dictionary<TKey, TRow> rows = new(DataList.Count);
        foreach (var row in DataList)
        {
            AddOnce(rows, key(row), row, File, column);
        }
        return rows;
    }
}

/// <summary>The table that has exactly one row.</summary>
public abstract class SingleTable<TRow> : Table<TRow> where TRow : BeanBase, IRecord<TRow>
{
    protected private SingleTable(string file, ReadOnlyMemory<byte> json, Action<BeanBase>? onDRLoaded) : base(file)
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
