namespace Vantry.Game;

/// <summary>Loads and holds the configuration tables.</summary>
public sealed class ConfigTableComponent : FrameworkComponent
{
    private volatile int m_Loaded;

    /// <summary>Contains only three tables at first, which the first forms need, and later all.</summary>
    public Tables Tables { get; private set; } = new();

    /// <summary>The part of the tables that has been loaded, from 0 to 1.</summary>
    public float Progress => m_Loaded / (float)Tables.TableCount;

    public void LoadEarlyTables()
    {
        Tables = new Tables();
        foreach (string file in (ReadOnlySpan<string>)["UIForm", "Scene", "GlobalConstant"])
        {
            Tables.LoadAlone(file, Read(file));
        }
    }

    /// <summary>Loads all tables in the background.</summary>
    public void InitTables(Action onLoaded, Action<ConfigException> onFailed)
    {
        m_Loaded = 0;
        ConfigDataManager.Instance.ClearConfigData();
        Task.Run(() =>
        {
            try
            {
                var tables = new Tables(
                    file =>
                    {
                        m_Loaded++;
                        return Read(file);
                    },
                    ConfigDataManager.Instance.FetchConfigData
                );
                ConfigDataManager.Instance.UpdateConfigData(tables);
                MainThread.Post(() =>
                {
                    Tables = tables;
                    onLoaded();
                });
            }
            catch (ConfigException error)
            {
                MainThread.Post(() => onFailed(error));
            }
        });
    }

    /// <summary>Loads the table of a map other than the garden, or of a stage. It isn't cached.</summary>
    public DTMap LoadOtherMapData(string fileName) => Tables.ReadMap(fileName, Read(fileName, "OtherMapData/Json"));

    public DTStageMap LoadStageMapData(string fileName) => Tables.ReadStageMap(fileName, Read(fileName, "OtherMapData/Json"));

    protected override void OnStart()
    {
        ConfigEnv.Text = static term => Texts.Get(term);
        ConfigEnv.FormatProvider = WordChoice.Instance;
        ConfigEnv.Error = Log.Error;
        ConfigEnv.Tables = () => Tables;
        ConfigEnv.VipLevel = static () => UserDataManager.HasInstance ? UserDataManager.Instance.UserPrivilegeVipLevel : 0;
        ConfigEnv.RightsValue = static (type, id) =>
            UserDataManager.HasInstance ? UserDataManager.Instance.GetEffectiveRightsValue((type, id)) : 0;
    }

    private static byte[] Read(string file, string folder = "Json")
    {
        try
        {
            string path = AssetUtility.GetConfigTableAssetPath($"{folder}/{file}", "json");
            return GameEntry.Resource.Read(path) ?? throw new ConfigException("The file is missing.", file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new ConfigException(error.Message, file);
        }
    }
}
