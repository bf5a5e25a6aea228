namespace Vantry.Game;

/// <summary>Clouds over land that the server hasn't opened. They disappear when the map is loaded again afterwards.</summary>
public sealed class CloudMgr : SingLeton<CloudMgr>
{
    private readonly Dictionary<(int X, int Y), CloudEntity> m_Clouds = [];
    private readonly Dictionary<(int X, int Y), int> m_CloudEntityIds = [];
    private readonly Dictionary<int, CloudArea> m_CloudAreaDic = [];
    private readonly HashSet<int> m_UnlockedCloudAreaIds = [];

    public void AddUnlockedCloudAreaId(int cloudAreaId) => m_UnlockedCloudAreaIds.Add(cloudAreaId);

    public bool IsUnlockedCloudArea(int cloudAreaId) => m_UnlockedCloudAreaIds.Contains(cloudAreaId);

    public bool HasCloudArea(int cloudAreaId) =>
        cloudAreaId != 0 && !IsUnlockedCloudArea(cloudAreaId) && GameEntry.ConfigTable.Tables.DTCloudArea.GetOrDefault(cloudAreaId) != null;

    /// <summary>Null until the first cloud of the area is shown.</summary>
    public CloudArea? GetCloudArea(int cloudAreaId) => m_CloudAreaDic.GetValueOrDefault(cloudAreaId);

    public bool HasCloud(int coordX, int coordY) => m_CloudEntityIds.ContainsKey((coordX, coordY));

    public void CreateCloud(DRMap cell, Action<CloudEntity>? onShow = null)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        m_CloudEntityIds[(cell.CoordX, cell.CoordY)] = id;
        GameEntry.Entity.ShowEntity<CloudEntity>(
            "Cloud/" + cell.Cloud,
            "Tile",
            110,
            new CloudEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true))
            {
                CloudAreaId = cell.CloudAreaId,
                CoordX = cell.CoordX,
                CoordY = cell.CoordY,
                OnShow = entity =>
                {
                    OnShowCloudEntity(entity);
                    onShow?.Invoke(entity);
                },
            }
        );
    }

    public void RemoveCloud(int coordX, int coordY)
    {
        if (m_CloudEntityIds.Remove((coordX, coordY), out int id))
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        m_Clouds.Remove((coordX, coordY));
    }

    /// <summary>Removes all clouds, including those that are still loading.</summary>
    public void RemoveAllCloud()
    {
        foreach (var (x, y) in m_CloudEntityIds.Keys.ToArray())
        {
            RemoveCloud(x, y);
        }

        m_CloudAreaDic.Clear();
        m_UnlockedCloudAreaIds.Clear();
    }

    private void OnShowCloudEntity(CloudEntity cloud)
    {
        m_Clouds[(cloud.CoordX, cloud.CoordY)] = cloud;
        if (!m_CloudAreaDic.TryGetValue(cloud.CloudAreaId, out var area))
        {
            area = new CloudArea(GameEntry.ConfigTable.Tables.DTCloudArea[cloud.CloudAreaId]);
            m_CloudAreaDic.Add(cloud.CloudAreaId, area);
        }

        area.AddCloud(cloud);
    }
}

/// <summary>The clouds over one area of the map.</summary>
public sealed class CloudArea(DRCloudArea row)
{
    private readonly List<CloudEntity> m_Clouds = [];

    public int Id => row.Id;
    public Condition UnlockCondition => row.UnlockCondition;
    public IReadOnlyList<CloudEntity> Clouds => m_Clouds;

    public void AddCloud(CloudEntity cloud) => m_Clouds.Add(cloud);

    /// <summary>Whether a condition opens the area: enough power, or the right key.</summary>
    public bool FitsUnlockCondition(Condition unlockCondition, string conditionParam) =>
        unlockCondition switch
        {
            Condition.Power => ParseNumber(conditionParam) >= ParseNumber(row.ConditionParam),
            Condition.Key => conditionParam == row.ConditionParam,
            _ => false,
        };

    private static int ParseNumber(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : 0;
}

/// <summary>A cloud over one tile.</summary>
public sealed class CloudEntity : Entity
{
    public int CoordX { get; private set; }
    public int CoordY { get; private set; }
    public int CloudAreaId { get; private set; }

    private SpriteNode Body => (SpriteNode)Node.Find("Body")!;

    public static Node Build(Sprite cloud)
    {
        var root = new Node();
        root.Add(new SpriteNode(cloud, "Body") { Layer = SortingLayers.Fly });
        return root;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (CloudEntityData)userData!;
        CoordX = data.CoordX;
        CoordY = data.CoordY;
        CloudAreaId = data.CloudAreaId;
        Body.Color = SKColors.White;
        data.OnShow?.Invoke(this);
    }

    /// <summary>Lets the cloud rise and fade.</summary>
    public void PlayUnlockAnim(Action onComplete)
    {
        const float c_Seconds = 1.2f;
        const float c_Rise = 4;
        var body = Body;
        WhileShown.Own(Node.MoveTo(Node.LocalPosition + new Vector3(0, c_Rise, 0), c_Seconds).SetEase(Eases.InQuad));
        WhileShown.Tween(1, 0, c_Seconds, alpha => body.Color = SKColors.White.Fade(alpha)).OnComplete(onComplete);
    }
}

public sealed class CloudEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public int CoordX { get; init; }
    public int CoordY { get; init; }
    public int CloudAreaId { get; init; }
    public Action<CloudEntity>? OnShow { get; init; }
}
