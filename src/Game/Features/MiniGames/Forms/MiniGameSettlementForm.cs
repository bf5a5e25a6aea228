namespace Vantry.Game;

/// <summary>Shows the rating of a minigame.</summary>
public sealed class MiniGameSettlementForm : UGuiForm
{
    private static readonly SKColor[] s_Colors = [Theme.Buy, Theme.Quality[2], Theme.Calm];

    private readonly UIEntityAnchoring m_UIEntityAnchoring = new();
    private UINode m_UIEffectParent = null!;
    private UINode m_Winners = null!;
    private UINode m_Loser = null!;
    private Surface[] m_RatingSprites = [];
    private Text m_TxtGame = null!;
    private Action? m_OnClose;

    public MiniGameRating Rating { get; private set; }

    public override bool ClosesOnEscape => true;

    /// <c>OnGameOver</c> is only called after the form has closed.
    public override void UIMaskClose()
    {
        var onClose = m_OnClose;
        m_OnClose = null;
        base.UIMaskClose();
        onClose?.Invoke();
    }

    protected override UINode Build()
    {
        var page = new ScenePage("", Scenery.Parlour, 170);
        page.Scene.With(
            Ui.Box(1, 1)
                .As(out m_Winners)
                .FromTopLeft(0, 0)
                .With(
                    new Rays(Theme.Lamp, 1000).CenteredAt(375, 470),
                    new ElfView(Species.Petalpip, ElfBody.Cute, 250).StandingAt(130, 1100),
                    new ElfView(Species.Buttonby, ElfBody.Cute, 250, isTurned: true).StandingAt(620, 1100)
                ),
            Ui.Box(1, 1)
                .As(out m_Loser)
                .FromTopLeft(0, 0)
                .With(
                    new ElfView(Species.Buttonby, ElfBody.Sleep, 380).StandingAt(375, 690),
                    Ui.Paragraph(Texts.Get("MiniGame/Lost"), Role.Heading, 0.5f).Sized(600, 60).CenteredAt(375, 858)
                )
        );
        m_RatingSprites =
        [
            .. s_Colors.Select(
                static (color, i) =>
                    new Surface("Rating", PageSurfaces.LevelStar, 40) { Color = color }
                        .Sized(380)
                        .With(
                            Ui.OutlinedText(Texts.Get($"Common/MiniGameRate/{(MiniGameRating)(i + 1)}"), 180, color.Darken(0.55f))
                                .Stretched()
                        )
            ),
        ];
        foreach (var star in m_RatingSprites)
        {
            page.Scene.Add(star.FromCenter(0, 470 - Screen.DesignSize.Y / 2)).GetOrAdd<TriggerScale>().SetParams(0, 1, 0.45f, 0.1f);
        }

        page.Scene.With(
            m_UIEntityAnchoring.Sized(420).CenteredAt(375, 500),
            Ui.Box(10, 10).As(out m_UIEffectParent).CenteredAt(375, 470),
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }
                .Sized(520, 80)
                .CenteredAt(375, 780)
                .With(Ui.OutlinedText("", 40, Theme.Title.Darken(0.55f)).As(out m_TxtGame).Stretched(50, 10, 50))
        );
        page.SetButtons(Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, UIMaskClose).Named("BtnConfirm"));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (MiniGameSettlementFormParam)userData!;
        int id = param.MiniGameConfigId;
        Rating = param.Rating;
        m_OnClose = param.OnClose;
        var tables = GameEntry.ConfigTable.Tables;
        var game = tables.DTMiniGameInfo[id];
        bool isWon = Rating != MiniGameRating.D;
        bool isElf = game.GameType == MiniGameType.FindElf;
        m_TxtGame.Value = Texts.Get(tables.DTMiniGameHouse.GetOrDefault(game.GameType)?.KeyName);
        m_Winners.ActiveSelf = isWon;
        m_Loser.ActiveSelf = !isWon;
        PlayUISound(isWon ? SoundId.Win : SoundId.Lose);
        for (int i = 0; i < m_RatingSprites.Length; i++)
        {
            m_RatingSprites[i].ActiveSelf = !isElf && (int)Rating == i + 1;
        }

        if (isWon && isElf)
        {
            WhileOpen.OpenUIEntity(
                tables.DTFindElfMiniGame[id].ElfID,
                new UIEntityItemParam
                {
                    parent = m_UIEntityAnchoring,
                    AnimStateName = ElfBody.Cute,
                    IsPlaySpecialLoopAnim = true,
                    SpecialLoopAnimInterval = 1,
                }
            );
        }
        else if (isWon)
        {
            var pop = m_RatingSprites[(int)Rating - 1].Get<TriggerScale>()!;
            pop.InitAnim();
            pop.PlayAnim();
        }

        WhileOpen.OpenUIEffect(
            $"Effect/MiniGame/{(isWon ? "WinGameEff" : "DefeatGameEff")}",
            new UIEffectItemParam { parent = m_UIEffectParent }
        );
        ThinkingAnalyticsMgr.MiniGame(id, Rating.ToString());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            Array.ForEach(m_RatingSprites, static star => star.Get<TriggerScale>()!.KillAnim());
        }

        base.OnClose(isShutdown, userData);
    }
}
