namespace Vantry.Game;

/// <param name="ConfigId">The destination.</param>
/// <param name="Prob">The probability that the journey leads there, from 0 to 1.</param>
/// <param name="IsUnlock">Whether the player may know the destination.</param>
public sealed record TravelElfSelectionFormDestinationParam(UINode Parent, int ConfigId, float Prob = 1, bool IsUnlock = true);

/// <summary>A card that shows the destination of a journey.</summary>
public sealed class TravelElfSelectionFormDestination : UISubViewLogic
{
    private const float c_Size = 150;

    private readonly UINode m_Destination;
    private readonly UINode m_Exclusive;
    private readonly Image m_ImgIcon = new() { PreserveAspect = true };
    private readonly Text m_TxtProb;
    private readonly Text m_TxtName;

    public TravelElfSelectionFormDestination()
    {
        Preferred = SizeDelta = new Vector2(c_Size, c_Size);
        m_Destination = Add(Ui.Box(c_Size, c_Size).AtAnchor(0.5f, 0.5f));
        m_Destination
            .Add(Ui.Card().Sized(c_Size, c_Size).AtAnchor(0.5f, 0.5f).Bobbing(15, 1.5f))
            .With(
                m_ImgIcon.Stretched(16, 38, 16, 12),
                Ui.Text("", Role.Tiny, 0.5f).As(out m_TxtName).Sized(c_Size - 16, 28).AtAnchor(0.5f, 0, 0, 8),
                new Badge("", Theme.Stop).As(out m_Exclusive).Sized(44, 40).AtAnchor(1, 1, 8, 8),
                Ui.OutlinedText("", 26, Theme.Ink).As(out m_TxtProb).Sized(90, 36).AtAnchor(0, 1, 0, 6)
            );
        m_Exclusive.Add(Ui.Picture("HUD/star", 30).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        var param = (TravelElfSelectionFormDestinationParam)userData!;
        AttachToParent(param.Parent);
        if (TravelLooks.DestinationOf(param.ConfigId) is not { } place)
        {
            Log.Error($"不存在配置id为{param.ConfigId}的旅行地点配置");
            return;
        }

        // The probability is hidden if the destination is certain.
        m_TxtProb.Value = param.Prob < 1 ? param.Prob.ToString("P0", CultureInfo.InvariantCulture) : "";
        m_TxtName.Value = param.IsUnlock ? place.Name : "???";
        m_ImgIcon.Sprite = Sprites.Get("Travel/Destination/Icon/" + place.IconPath);
        m_ImgIcon.IsSilhouette = !param.IsUnlock;
        m_ImgIcon.Color = param.IsUnlock ? SKColors.White : Ui.UnknownColor;
        m_Exclusive.ActiveSelf = param.IsUnlock && TravelMgr.KindOf(place.Area) == TravelEnum.SpecialTravel;
        // The more likely the destination, the larger its picture.
        m_Destination.LocalScale = new Vector3(param.Prob * 0.3f + 0.7f);
    }
}
