namespace Vantry.Game;

/// <summary>What is in a game case, and whether to play it now.</summary>
public sealed class MiniGameStartForm : UGuiForm
{
    private readonly UIEntityAnchoring m_UIEntityParent = new();
    private Place m_Place = null!;
    private Text m_TxtGame = null!, m_TxtDesc3 = null!;
    private MiniGameEntity m_MiniGameEntity = null!;

    protected override UINode Build()
    {
        m_Place = new Place(" ", Scenery.Parlour with { Depth = 320 }, 480) { Least = 300, Close = Close };
        m_Place.Stage.With(new Rays(Theme.Lamp, 900).Mid(375, 520), new ElfView("1008", ElfBody.Cute, 300).Stand(170, 790),
            Ui.Hero(m_UIEntityParent.Sized(300), 3, 330).Stand(470, 800));
        m_Place.Lay(Ui.Column(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtGame),
            Ui.Paragraph(Texts.Say("玩得越好，盒子里的东西越好。"), Role.Soft, 0.5f).As(out m_TxtDesc3)));
        m_Place.Act(Ui.Button(Texts.Say("开始"), Theme.Go, OnBtnStartGame).Named("BtnStartGame"));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_MiniGameEntity = (MiniGameEntity)userData!;
        var (tables, item) = (GameEntry.ConfigTable.Tables, m_MiniGameEntity.ItemDef);
        m_Place.Sign.Set(Texts.Get("UI/MinigameStart/Title", item.Name));
        var game = tables.DTMiniGameInfo.GetOrDefault(m_MiniGameEntity.MiniGameId);
        m_TxtGame.Value = game == null ? "" : Texts.Get(tables.DTMiniGameHouse.GetOrDefault(game.GameType)?.KeyDesc);
        m_TxtDesc3.ActiveSelf = game?.Rank.Count > 0;
        m_UIEntityParent.Show(item.ID);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_UIEntityParent.Clear();
        base.OnClose(isShutdown, userData);
    }

    private void OnBtnStartGame()
    {
        var entity = m_MiniGameEntity;
        Close();
        MiniGameMgr.LaunchMiniGame(entity.MiniGameId, null, entity.OnGameOver);
    }
}
