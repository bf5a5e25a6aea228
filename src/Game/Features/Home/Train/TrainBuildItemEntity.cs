namespace Vantry.Game;

/// <summary>The halt on the street, with a train on each track that is open.</summary>
public sealed class TrainBuildItemEntity : BuildItemEntity
{
    private const int c_FirstTrack = 10;
    private const float c_Spread = 0.4f, c_Depth = 0.0001f;

    // Where the tracks lie, in cells from the middle, from the platform outwards.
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

    /// <summary>The first trains come in.</summary>
    public void OnRestorationBuild()
    {
        foreach (var order in TrainBuild.TrainInfo.Orders)
        {
            TrainOf(order.Id)?.OnShow(order);
            TrainOf(order.Id)?.PlayRestorationAnim();
        }
    }

    /// <summary>A carriage was loaded.</summary>
    public void Lading(int fieldId, OrderItemInfo item) => TrainOf(fieldId)?.Lading(item);

    public void TrainReturns(int fieldId) => TrainOf(fieldId)?.PlayReturnAnim(false);

    public void RefreshTrainStatus(int fieldId) => Each(fieldId, static train => train.RefreshStatus());

    public void RefreshTrainEntityUI(int fieldId) => Each(fieldId, static train => train.RefreshEntityUI());

    /// <summary>There is more or less of what a carriage wants.</summary>
    public void RefreshCarriageEntityUI(int fieldId, int configId) => Each(fieldId, train => train.RefreshCarriageEntityUI(configId));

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

    /// <summary>Where a bubble about a part of a train floats. Carriages stand too close for what they have to say, so bubbles keep more distance.</summary>
    internal (Vector3 Place, Vector2 Offset) BubbleOver(Node part, float height)
    {
        var way = (part.Position - Node.Position).ToVector2();
        // The nearer ones lie before the others.
        return (Node.Position + new Vector3(way, way.Y * c_Depth), new Vector2(0, height) + c_Spread * way);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (Info.IsNormalStatus)
        {
            // Once for each picture of the house, which is used again and again.
            for (int i = m_Trains.Count; i < s_Tracks.Length; i++)
            {
                var track = AnimComponent.AnimTarget.Add(new Node($"Track{i + 1}"));
                track.Attach(new SortingGroup { Order = c_FirstTrack + i });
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

    /// <param name="fieldId">0 for all.</param>
    private void Each(int fieldId, Action<TrainBuildItemEntityTrain> change)
    {
        foreach (var train in m_Trains.Where(train => fieldId == 0 || train.FieldId == fieldId))
        {
            change(train);
        }
    }
}
