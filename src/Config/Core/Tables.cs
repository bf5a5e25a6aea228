namespace Vantry.Config;

internal sealed record TableEntry(string File, Func<ReadOnlyMemory<byte>, Action<BeanBase>?, Table> Build);

/// <summary>All configuration tables. References between them are there once every table is.</summary>
public sealed partial class Tables
{
    private readonly Table?[] m_Tables = new Table?[s_Entries.Length];
    private int m_LoadingNum;

    /// <summary>An empty registry, to be filled by <see cref="LoadTable"/>.</summary>
    public Tables()
    {
    }

    /// <summary>Loads every table at once.</summary>
    public Tables(Func<string, ReadOnlyMemory<byte>> loader, Action<BeanBase>? onDRLoaded = null)
    {
        for (int i = 0; i < s_Entries.Length; i++)
        {
            m_Tables[i] = s_Entries[i].Build(loader(s_Entries[i].File), onDRLoaded);
        }
        ResolveRef();
    }

    /// <summary>The files in the order in which they are asked for.</summary>
    public static IEnumerable<string> Files => s_Entries.Select(entry => entry.File);

    public static int TableCount => s_Entries.Length;

    /// <summary>By the tables' class names, such as "DTStageFogArea101": the very dictionaries and lists of the tables.</summary>
    public Dictionary<string, Dictionary<int, DRStageFogArea>> DRStageFogAreaMergeDataMapsByName { get; private set; } = null!;
    public Dictionary<string, List<DRStageFogArea>> DRStageFogAreaMergeDataListsByName { get; private set; } = null!;
    public Dictionary<string, Dictionary<int, DRStageCloudArea>> DRStageCloudAreaMergeDataMapsByName { get; private set; } = null!;
    public Dictionary<string, List<DRStageCloudArea>> DRStageCloudAreaMergeDataListsByName { get; private set; } = null!;

    /// <summary>
    /// Asks the loader for every table, each with a callback that takes its JSON; the answers may come later and in any order. The last one
    /// resolves all references before it returns.
    /// </summary>
    public void LoadTable(Action<string, Action<ReadOnlyMemory<byte>>> loader, Action<BeanBase>? onDRLoaded = null)
    {
        m_LoadingNum += s_Entries.Length;
        for (int i = 0; i < s_Entries.Length; i++)
        {
            int table = i;
            loader(s_Entries[i].File, json =>
            {
                m_Tables[table] = s_Entries[table].Build(json, onDRLoaded);
                TableLoadComplete();
            });
        }
    }

    /// <summary>Builds one table alone and keeps it, without references.</summary>
    public void LoadAlone(string file, ReadOnlyMemory<byte> json)
    {
        int table = Array.FindIndex(s_Entries, each => each.File == file);
        m_Tables[table] = s_Entries[table].Build(json, null);
    }

    /// <summary>The layout of a map that no table holds. It belongs to the caller.</summary>
    public DTMap ReadMap(string file, ReadOnlyMemory<byte> json) => ReadLayout(file, () => new DTMap(json, null));

    /// <summary>The same for a stage.</summary>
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

    private TTable ReadLayout<TTable>(string file, Func<TTable> read) where TTable : Table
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
