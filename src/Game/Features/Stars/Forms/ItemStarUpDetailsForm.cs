namespace Vantry.Game;

/// <summary>The stars of an item, one by one: its picture at each star, and what that star brings.</summary>
public sealed class ItemStarUpDetailsForm : UGuiForm
{
    private const string c_WithElf = "1";
    private const string c_OwnPlay = "2";
    private const float c_Ground = 610;
    private const float c_BaseSize = 185;
    private const float c_SizePerStar = 23;

    private readonly UIEntityAnchoring m_Figure = new();
    private DRItemDef[] m_ItemDefs = [];
    private ScenePage m_Page = null!;
    private UINode m_Hero = null!;
    private UINode m_NightMask = null!;
    private LinearBox m_ToggleStars = null!;
    private LinearBox m_Facts = null!;
    private LinearBox m_Gifts = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtResult = null!;
    private TextButton m_BtnNight = null!;
    private UIEntityItem? m_UIEntityItem;
    private int m_CurrStar;
    private int m_InteractiveUIEntityId;

    private DRItemDef Row => m_ItemDefs[m_CurrStar - 1];

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Garden, 600) { MinHeight = 300, Close = Close };
        m_NightMask = m_Page.Scene.Add(new Shade().Stretched(-400, 0, -400, -400));
        m_Page.Scene.Add(Ui.Glow(460).CenteredAt(375, c_Ground - 170));
        m_Hero = m_Page.Scene.Add(new UINode("Hero").Stretched());
        m_Page.Scene.Add(m_Figure);
        m_BtnNight = m_Page.Overlay.Add(
            Ui.Button("", Theme.Calm, () => OnBtnSwitchDayAndNight(!m_NightMask.ActiveSelf))
                .As(out m_BtnNight)
                .FromTopLeft(24, 120, 150, 62)
        );
        m_ToggleStars = m_Page.Overlay.Add(Ui.Row().Named("Stars").FromTopLeft(45, 664, 660, 76));
        m_Page
            .SetContent(
                Ui.Column(
                    Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
                    Ui.Row().Named("Facts").As(out m_Facts),
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtResult),
                    Ui.Row().Named("Gifts").As(out m_Gifts)
                )
            )
            .Padding = new Padding(0, 30, 0, 0);
        m_ToggleStars.MainAlign = Align.Center;
        m_Facts.MainAlign = Align.Center;
        m_Gifts.MainAlign = Align.Center;
        m_Gifts.Gap = 24;
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = GameEntry.ConfigTable.Tables.DTItemDef[(int)userData!];
        m_ItemDefs =
        [
            .. ConfigDataManager
                .Instance.ChainItemDefDicts[row.KeyChain]
                .Where(static each => each.Star > 0)
                .OrderBy(static each => each.Star),
        ];
        m_ToggleStars.DestroyChildren();
        var group = new ToggleGroup();
        for (int star = 1; star <= m_ItemDefs.Length; star++)
        {
            int shown = star;
            var toggle = m_ToggleStars.Add(
                new Choice(
                    Ui.Picture(star == 1 ? UIExtension.GetUIEntityAssetName(m_ItemDefs[0].ID) : CurrencyType.Exp.Picture, 44),
                    star == 1 ? "" : $"{star - 1}",
                    96,
                    84
                )
                {
                    Group = group,
                }
            );
            toggle.SetSilently(star == row.Star);
            toggle.Changed += isOn => OnToggleStarValueChanged(isOn, shown);
        }

        OnBtnSwitchDayAndNight(false);
        OnToggleStarValueChanged(isOn: true, row.Star);
        WhileOpen.OnEnd(ClearFigures);
    }

    private void OnToggleStarValueChanged(bool isOn, int star)
    {
        if (!isOn)
        {
            return;
        }

        m_CurrStar = star;
        ClearFigures();
        m_Page.Sign.SetTitle(Row.Name);
        m_Hero.DestroyChildren();
        m_Hero.With(
            Ui.Plinth(330, (int)Row.Quality).CenteredAt(375, c_Ground),
            Ui.QualityBadge((int)Row.Quality, 52).CenteredAt(540, c_Ground - 150),
            Ui.Row(Ui.Stars(star - 1, star - 1, 46)).As(out var stars).FromTopLeft(225, c_Ground - 372, 300, 50)
        );
        stars.MainAlign = Align.Center;
        float size = c_BaseSize + c_SizePerStar * star;
        m_Figure.FromTopLeft(375 - size / 2, c_Ground - 10 - size, size, size);
        m_Figure.Show(Row.ID, shown => m_UIEntityItem = shown);
        m_TxtDesc.Value = Row.Desc;
        m_TxtResult.Value = ItemStarUpForm.Describe(Row);
        m_Facts.DestroyChildren();
        if (Row.Comfort > 0)
        {
            m_Facts.Add(Ui.Pill("EntityUI/Comfort", $"{Row.Comfort}"));
        }

        if (Row.Power > 0)
        {
            m_Facts.Add(Ui.Pill("EntityUI/Power", $"{Row.Power}"));
        }

        m_Gifts.DestroyChildren();
        if (GameEntry.ConfigTable.Tables.DTStarUpDef.GetOrDefault(Row.ID) is { } row)
        {
            ShowGifts(row);
        }
    }

    private void ShowGifts(DRStarUpDef row)
    {
        if (Row.InteractElfDRElf is { } worker && !row.InteractButton.Exists(static button => button[0] == c_WithElf))
        {
            AddGift("ItemStarUp/xj_gnan_2", Texts.Get("UI/StarUp/PlayWith", worker.Name), () => OnBtnElfInteractive(worker));
        }

        foreach (var button in row.InteractButton)
        {
            if (button[0] == c_WithElf && Row.InteractElfDRElf is { } elf)
            {
                AddGift("ItemStarUp/xj_gnan_2", Texts.Get("UI/StarUp/PlayWith", elf.Name), () => OnBtnElfInteractive(elf));
            }
            else if (button[0] == c_OwnPlay)
            {
                AddGift("ItemStarUp/xj_gnan_2", Texts.Get(button[1]), OnBtnInteractive);
            }
        }

        if (row.WeatherCall_Ref is { } call)
        {
            AddGift("ItemStarUp/xj_gnan_1", Texts.Get(call.KeyName));
        }

        if (row.MiniGame is { } game)
        {
            AddGift("MainUI/main_cbl_rk_4", Texts.Get($"UI/MiniGameHouse/{game}"));
        }

        foreach (var right in row.RewardRights_Ref)
        {
            AddGift("ItemStarUp/xj_gnan_4", right!.Name);
        }

        foreach (int id in row.RewardItem)
        {
            bool isGroup = GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.RewardGroupId;
            foreach (var gain in isGroup ? RewardInfoManager.GetRewardInfoByRewardGroupId(id) : [new CommonRewardInfo(id, 1)])
            {
                m_Gifts.Add(UIExtension.Gift(gain, 110, showsOne: false));
            }
        }
    }

    // If the reward can be tried, a tap on its text works as well.
    private void AddGift(string picture, string name, Action? onClick = null) =>
        m_Gifts.Add(
            Ui.Box(
                130,
                150,
                new RoundButton(picture, "", onClick == null ? Theme.Calm : Theme.Title)
                    .OnClicked(onClick ?? (static () => { }))
                    .AtAnchor(0.5f, 1, 0, -4),
                new Button("Words")
                    .OnClicked(onClick ?? (static () => { }))
                    .Sized(150, 52)
                    .AtAnchor(0.5f, 0)
                    .With(Ui.Paragraph(name, Role.Note, 0.5f).Stretched())
            )
        );

    private void OnBtnElfInteractive(DRElfConfig elf)
    {
        if (m_UIEntityItem != null)
        {
            ClosePlayer();
            m_InteractiveUIEntityId = UIExtension.PlayElfInteractiveDemo(Row, elf, m_UIEntityItem, m_Figure);
        }
    }

    private void OnBtnInteractive()
    {
        if (m_UIEntityItem is { } figure)
        {
            ClosePlayer();
            StarUpCtrl.PlayInteractiveAnimUIDemo(
                Row,
                figure,
                m_Figure,
                out m_InteractiveUIEntityId,
                () =>
                {
                    if (Available)
                    {
                        ClosePlayer();
                        figure.ChangeAnima(ElfBody.Idle);
                    }
                }
            );
        }
    }

    private void OnBtnSwitchDayAndNight(bool isNight)
    {
        m_NightMask.ActiveSelf = isNight;
        m_BtnNight.Label = Texts.Get(isNight ? "UI/StarUp/Day" : "UI/StarUp/Night");
    }

    private void ClearFigures()
    {
        ClosePlayer();
        m_Figure.Clear();
        m_UIEntityItem = null;
    }

    private void ClosePlayer()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_InteractiveUIEntityId);
        m_InteractiveUIEntityId = 0;
    }

    private sealed class Shade() : UINode("NightMask")
    {
        protected override void OnDraw(SKCanvas canvas, float alpha) => canvas.DrawRect(Rect, Pen.Fill(Theme.Dusk.Fade(0.55f * alpha)));
    }
}
