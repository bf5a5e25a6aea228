namespace Vantry.Game;

/// <summary>What is in a game case, and whether to play it now.</summary>
public sealed class MiniGameStartForm : UGuiForm
{
    private readonly UIEntityAnchoring m_UIEntityParent = new();
    private Window m_Window = null!;
    private Text m_TxtGame = null!, m_TxtDesc3 = null!;
    private MiniGameEntity m_MiniGameEntity = null!;

    protected override UINode Build()
    {
        var content = Ui.Column(Ui.Box(0, 250, Ui.Glow(300).At(0.5f, 0.5f), m_UIEntityParent.Sized(220).At(0.5f, 0.5f)),
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtGame).Sized(0, 70),
            Ui.Paragraph(Texts.Say("玩得越好，盒子里的东西越好。"), Role.Soft, 0.5f).As(out m_TxtDesc3).Sized(0, 60), Ui.Spacer(),
            Ui.Button(Texts.Say("开始"), Theme.Go, OnBtnStartGame).Named("BtnStartGame").Sized(0, 84));
        return PopUp(m_Window = Ui.Window("", 600, 640, content, Close).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_MiniGameEntity = (MiniGameEntity)userData!;
        var (tables, item) = (GameEntry.ConfigTable.Tables, m_MiniGameEntity.ItemDef);
        m_Window.Title = Texts.Get("UI/MinigameStart/Title", item.Name);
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
