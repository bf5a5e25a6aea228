namespace Vantry.Game;

/// <summary>The player's own hut, whose levels tell what may be built on the street: what people say of it, what the next level takes and opens.</summary>
public sealed partial class PlayerHutForm : BuildForm
{
    private const float c_Height = 700;

    private PlayerHutBuildItemCtrl m_PlayerHut = null!;

    protected override float m_CameraZoomFactor => 17;
    protected override Vector2 m_CameraOffset => new(0, 3.5f);

    protected override UINode Build()
    {
        House(c_Height, Theme.Stop, hasLevel: false);
        Place.Lay(Ui.Stack(BuildRating()));
        return Place;
    }

    protected override void OnOpen(object? userData)
    {
        m_PlayerHut = BuildingMgr.Instance.PlayerHut ?? (PlayerHutBuildItemCtrl)userData!;
        base.OnOpen(m_PlayerHut);
        OpenRating();
        OnBtnBuildLevelUp();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseBuildLevel();
        base.OnClose(isShutdown, userData);
    }

    protected override void OnOpenAnimComplete()
    {
        base.OnOpenAnimComplete();
        CheckBuildGuide();
    }

    protected override void OnBuildLevelUpdate()
    {
        base.OnBuildLevelUpdate();
        OnBtnBuildLevelUp();
    }
}
