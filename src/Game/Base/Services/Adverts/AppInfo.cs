using System.Text.Json;

namespace Vantry.Game;

/// <summary>The file with the settings for adverts. The properties have the names of its keys.</summary>
public sealed record AppInfoRes
{
    private const string c_File = "appinfo.txt";

    public string msg { get; init; } = "";
    public AppInfo data { get; init; } = new() { appId = "73948", slotIds = [new AppInfo.Slot("5419135991235046", 1, 0)] };

    /// <summary>Reads the file in the data folder. Without a valid one, there is one placement and no data about the player.</summary>
    public static AppInfoRes Read()
    {
        string path = Path.Combine(DataFolder.Root, c_File);
        try
        {
            return File.Exists(path) && JsonSerializer.Deserialize<AppInfoRes>(File.ReadAllText(path)) is { data.slotIds: not null } read
                ? read
                : new AppInfoRes();
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{c_File}: {error.Message}");
            return new AppInfoRes();
        }
    }
}

/// <summary>The placements of adverts, and what the advertising service may know about the player. A status of 1 means yes, 2 no, others unknown.</summary>
public sealed record AppInfo
{
    public string id { get; init; } = "";
    public string appId { get; init; } = "";
    public string appKey { get; init; } = "";
    public List<Slot> slotIds { get; init; } = [];
    public int consentStatus { get; init; }
    public int ageStatus { get; init; }
    public int age { get; init; }
    public int splashAdType { get; init; }
    public int useAdultStatus { get; init; }
    public int personalizedAdvertisingStatus { get; init; }
    public CustomDevice? customDevice { get; init; }

    /// <summary>In the form "key-value,key-value".</summary>
    public string? customGroup { get; init; }

    public string userId { get; init; } = "";

    /// <summary>A placement of adverts. Type 1 is for videos with a reward.</summary>
    public sealed record Slot(string adSlotId, int adType, int bidType);
}

/// <summary>Which data of the device may be read, and what is sent instead of them.</summary>
public sealed record CustomDevice
{
    public bool isCanUsePhoneState { get; init; } = true;
    public bool isCanUseLocation { get; init; } = true;
    public bool isCanUseAppList { get; init; } = true;
    public bool isCanUseAndroidId { get; init; } = true;
    public bool isCanUseIdfa { get; init; } = true;
    public bool isCanUseWifiState { get; init; } = true;
    public bool isCanUseWriteExternal { get; init; } = true;
    public bool isCanUsePermissionRecordAudio { get; init; } = true;
    public string? customOaid { get; init; }
    public string? customIdfa { get; init; }

    /// <summary>Longitude and latitude, separated by a comma.</summary>
    public string? customLocation { get; init; }

    public string? customAnroidId { get; init; }
    public string? customImei { get; init; }
    public string? customMacAddress { get; init; }
}
