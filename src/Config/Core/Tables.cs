namespace Vantry.Config;

internal sealed record TableEntry(string File, Func<ReadOnlyMemory<byte>, Action<BeanBase>?, Table> Build);

/// <summary>All configuration tables. References between rows are set after the last table is loaded.</summary>
public sealed partial class Tables
{
    private readonly Table?[] m_Tables = new Table?[s_Entries.Length];
    private int m_LoadingNum;

    /// <summary>Creates a registry without tables, to be filled by <see cref="LoadTable"/>.</summary>
    public Tables() { }

    /// <summary>Loads all tables.</summary>
    public Tables(Func<string, ReadOnlyMemory<byte>> loader, Action<BeanBase>? onDRLoaded = null)
    {
        for (int i = 0; i < s_Entries.Length; i++)
        {
            m_Tables[i] = s_Entries[i].Build(loader(s_Entries[i].File), onDRLoaded);
        }

        ResolveRef();
    }

    /// <summary>The files of all tables, in the order in which they are loaded.</summary>
    public static IEnumerable<string> Files => s_Entries.Select(entry => entry.File);

    public static int TableCount => s_Entries.Length;

    /// <summary>The rows of all stages' tables, by the name of the table's class, such as "DTStageFogArea101". They are the tables' own lists.</summary>
    public Dictionary<string, Dictionary<int, DRStageFogArea>> DRStageFogAreaMergeDataMapsByName { get; private set; } = null!;
    public Dictionary<string, List<DRStageFogArea>> DRStageFogAreaMergeDataListsByName { get; private set; } = null!;
    public Dictionary<string, Dictionary<int, DRStageCloudArea>> DRStageCloudAreaMergeDataMapsByName { get; private set; } = null!;
    public Dictionary<string, List<DRStageCloudArea>> DRStageCloudAreaMergeDataListsByName { get; private set; } = null!;

    /// <summary>
    /// Asks the loader for each table, with a callback that takes its JSON. The callbacks may be called later and in any order. The last one sets all
    /// references before it returns.
    /// </summary>
    public void LoadTable(Action<string, Action<ReadOnlyMemory<byte>>> loader, Action<BeanBase>? onDRLoaded = null)
    {
        m_LoadingNum += s_Entries.Length;
        for (int i = 0; i < s_Entries.Length; i++)
        {
            int table = i;
            loader(
                s_Entries[i].File,
                json =>
                {
                    m_Tables[table] = s_Entries[table].Build(json, onDRLoaded);
                    TableLoadComplete();
                }
            );
        }
    }

    /// <summary>Loads one table alone, without references to others.</summary>
    public void LoadAlone(string file, ReadOnlyMemory<byte> json)
    {
        int table = Array.FindIndex(s_Entries, entry => entry.File == file);
        m_Tables[table] = s_Entries[table].Build(json, null);
    }

    /// <summary>Reads the layout of a map that isn't one of the tables. It isn't kept here.</summary>
    public DTMap ReadMap(string file, ReadOnlyMemory<byte> json) => ReadLayout(file, () => new DTMap(json, null));

    /// <summary>Reads the layout of a stage, which isn't kept here either.</summary>
    public DTStageMap ReadStageMap(string file, ReadOnlyMemory<byte> json) => ReadLayout(file, () => new DTStageMap(json, null));

    internal void Merge(Table table)
    {
        if (table is NamedTable<int, DRStageFogArea> fog)
        {
            DRStageFogAreaMergeDataMapsByName.Add(fog.GetName(), fog.DataMap);
            DRStageFogAreaMergeDataListsByName.Add(fog.GetName(), fog.DataList);
        }
        else if (table is NamedTable<int, DRStageCloudArea> cloud)
        {
            DRStageCloudAreaMergeDataMapsByName.Add(cloud.GetName(), cloud.DataMap);
            DRStageCloudAreaMergeDataListsByName.Add(cloud.GetName(), cloud.DataList);
        }
    }

    private TTable ReadLayout<TTable>(string file, Func<TTable> read)
        where TTable : Table
    {
        try
        {
            var layout = read();
            layout.ResolveRef(this);
            return layout;
        }
        catch (ConfigException error)
        {
            error.File = file;
            throw;
        }
    }

    private void TableLoadComplete()
    {
        if (--m_LoadingNum <= 0)
        {
            ResolveRef();
        }
    }

    private void ResolveRef()
    {
        DRStageFogAreaMergeDataMapsByName = [];
        DRStageFogAreaMergeDataListsByName = [];
        DRStageCloudAreaMergeDataMapsByName = [];
        DRStageCloudAreaMergeDataListsByName = [];
        foreach (var table in m_Tables)
        {
            table!.ResolveRef(this);
        }
    }
}
