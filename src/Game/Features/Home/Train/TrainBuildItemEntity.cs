namespace Vantry.Game;

/// <summary>The station on the street, with a train on each open track.</summary>
public sealed class TrainBuildItemEntity : BuildItemEntity
{
    private const int c_FirstTrackOrder = 10;
    private const float c_BubbleSpread = 0.4f;
    private const float c_DepthPerUnit = 0.0001f;

    // The places of the tracks, in tiles from the centre, beginning at the platform.
    private static readonly float[] s_Tracks = [-0.18f, -0.7f, -1.22f];

    private readonly List<TrainBuildItemEntityTrain> m_Trains = [];

    public TrainBuildItemCtrl TrainBuild => (TrainBuildItemCtrl)Ctrl;

    public void RefreshTrains(IEnumerable<TrainOrder> orders)
    {
        foreach (var order in orders)
        {
            RefreshTrains(order);
        }
    }

    public void RefreshTrains(TrainOrder order)
    {
        if (TrainOf(order.Id) is { } train)
        {
            train.OnShow(order);
            train.RefreshStatus();
        }
    }

    /// <summary>Shows the first trains arriving after the repair.</summary>
    public void OnRestorationBuild()
    {
        foreach (var order in TrainBuild.TrainInfo.Orders)
        {
            TrainOf(order.Id)?.OnShow(order);
            TrainOf(order.Id)?.PlayRestorationAnim();
        }
    }

    /// <summary>Called when a carriage was loaded.</summary>
    public void Lading(int fieldId, OrderItemInfo item) => TrainOf(fieldId)?.Lading(item);

    public void TrainReturns(int fieldId) => TrainOf(fieldId)?.PlayReturnAnim(false);

    public void RefreshTrainStatus(int fieldId) => ForEachTrain(fieldId, static train => train.RefreshStatus());

    public void RefreshTrainEntityUI(int fieldId) => ForEachTrain(fieldId, static train => train.RefreshEntityUI());

    /// <summary>Updates the carriages that want a good after its number has changed.</summary>
    public void RefreshCarriageEntityUI(int fieldId, int configId) =>
        ForEachTrain(fieldId, train => train.RefreshCarriageEntityUI(configId));

    public void HideTrainEntityUI(bool isShutdown) => m_Trains.ForEach(train => train.HideEntityUI(isShutdown));

    public override void RefreshBuildEntityUI()
    {
        base.RefreshBuildEntityUI();
        RefreshTrainEntityUI(0);
    }

    public override void HideBuildEntityUI(bool isShutdown)
    {
        base.HideBuildEntityUI(isShutdown);
        HideTrainEntityUI(isShutdown);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_Trains.ForEach(static train => train.UpdateUILayer());
    }

    /// <summary>The place of a bubble over a part of a train. The bubbles are further apart than the carriages, which are too close together.</summary>
    internal (Vector3 Place, Vector2 Offset) BubbleOver(Node part, float height)
    {
        var way = (part.Position - Node.Position).ToVector2();
        // Bubbles nearer to the viewer are drawn in front of the others.
        return (Node.Position + new Vector3(way, way.Y * c_DepthPerUnit), new Vector2(0, height) + c_BubbleSpread * way);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (Info.IsNormalStatus)
        {
            // Runs once for each node of the building, since nodes are reused.
            for (int i = m_Trains.Count; i < s_Tracks.Length; i++)
            {
                var track = AnimComponent.AnimTarget.Add(new Node($"Track{i + 1}"));
                track.Attach(new SortingGroup { Order = c_FirstTrackOrder + i });
                m_Trains.Add(new TrainBuildItemEntityTrain(this, i + 1, track, s_Tracks[i]));
            }

            RefreshTrains(TrainBuild.TrainInfo.Orders);
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Trains.ForEach(train => train.OnHide(isShutdown));
        base.OnHide(isShutdown, userData);
    }

    private TrainBuildItemEntityTrain? TrainOf(int fieldId) => m_Trains.ElementAtOrDefault(fieldId - 1);

    /// <param name="fieldId">The track; 0 for all.</param>
    private void ForEachTrain(int fieldId, Action<TrainBuildItemEntityTrain> change)
    {
        foreach (var train in m_Trains.Where(train => fieldId == 0 || train.FieldId == fieldId))
        {
            change(train);
        }
    }
}
