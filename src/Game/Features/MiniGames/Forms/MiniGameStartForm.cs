namespace Vantry.Game;

/// <summary>Shows the content of a game case, and asks whether to play it now.</summary>
public sealed class MiniGameStartForm : UGuiForm
{
    private readonly UIEntityAnchoring m_UIEntityParent = new();
    private ScenePage m_Page = null!;
    private Image m_ImgGame = null!;
    private Text m_TxtGame = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtDesc3 = null!;
    private MiniGameEntity m_MiniGameEntity = null!;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Parlour with { HorizonHeight = 320 }, 480) { MinHeight = 300, Close = Close };
        m_Page.Scene.With(
            new Rays(Theme.Lamp, 900).CenteredAt(375, 520),
            new ElfView(Species.Buttonby, ElfBody.Cute, 300).StandingAt(170, 790),
            Ui.Hero(m_UIEntityParent.Sized(300), 3, 330).StandingAt(470, 800)
        );
        m_Page.SetContent(
            Ui.Row(
                new Image().As(out m_ImgGame).Sized(150),
                Ui.Column(
                        Ui.Text("", Role.Heading).As(out m_TxtGame),
                        Ui.Paragraph("").As(out m_TxtDesc),
                        Ui.Paragraph(Texts.Get("UI/MinigameStart/BetterGifts"), Role.Soft).As(out m_TxtDesc3)
                    )
                    .Flexible()
            )
        );
        m_Page.SetButtons(Ui.Button(Texts.Get("Common/Btn/Start"), Theme.Go, OnBtnStartGame).Named("BtnStartGame"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_MiniGameEntity = (MiniGameEntity)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        var item = m_MiniGameEntity.ItemDef;
        var game = tables.DTMiniGameInfo.GetOrDefault(m_MiniGameEntity.MiniGameId);
        var box = game == null ? null : tables.DTMiniGameHouse.GetOrDefault(game.GameType);
        m_Page.Sign.SetTitle(Texts.Get("UI/MinigameStart/Title", item.Name));
        m_ImgGame.ActiveSelf = box != null;
        m_TxtGame.Value = Texts.Get(box?.KeyName);
        m_TxtDesc.Value = Texts.Get(box?.KeyDesc);
        m_ImgGame.Sprite = box == null ? null : Sprites.Get($"PackageMiniGameBig/yxhj_xyx_{(int)box.ID}");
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
