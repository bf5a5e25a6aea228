using GameExpand;

namespace Vantry.Game;

/// <summary>What opens next: a path along the shore with a stop for each feature, and the reward for reaching it.</summary>
public sealed class GrowthPathForm : UGuiForm
{
    private const float c_StopDistance = 148;
    private const float c_FirstStop = 80;
    private const float c_WayHeight = 200;

    // The path goes on beyond its first and last stop, as far as a wide window shows it.
    private const int c_StopsBeyond = 9;
    private const float m_InfoGroupAlphaOut = 0.2f;
    private const float m_InfoGroupAlphaInsert = 0.1f;
    private const float m_InfoGroupAlphaIn = 0.2f;

    private readonly List<USER_GROW_UP_INFO> m_List = [];
    private ScrollView m_Way = null!;
    private LinearBox m_RewardItem = null!;
    private Image m_Image = null!;
    private Text m_TxtName = null!;
    private Text m_Desc = null!;
    private Bar m_Jiesuo = null!;
    private TextButton m_BtnGetGift = null!;
    private TextButton m_BtnGo = null!;
    private UINode[] m_InfoGroup = [];
    private Sequence? m_PageAnima;
    private int m_SelectedIndex;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var scenePage = new ScenePage(
            Texts.Get("Function/GrowthPath"),
            Scenery.Shore with
            {
                HorizonHeight = 240,
                Props = "Thing/Lighthouse@0.88,236*1.8 Thing/Bush@0.06,220*1.6 Thing/Flowers@0.2,70*1.5 Thing/Rocks@0.94,70*1.6",
            },
            640
        )
        {
            MinHeight = 420,
            MaxZoom = 1,
            Close = Close,
        };
        scenePage.Scene.With(Ui.Glow(460).CenteredAt(340, 370), new Image().As(out m_Image).FromTopLeft(180, 190, 320, 320));
        scenePage.Scene.Add(new ElfView(Species.Gallopsy, ElfBody.Cute, 220).StandingAt(612, 580));
        m_Way = scenePage.Overlay.Add(
            new ScrollView(false)
            {
                Name = "Way",
                ShowsBar = false,
                ClipsChildren = false,
            }.FromTopLeft(0, 540, Screen.DesignSize.X, c_WayHeight)
        );
        var page = scenePage.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName),
                Ui.Paragraph("", Role.Body, 0.5f).As(out m_Desc),
                new Bar(Theme.Go).As(out m_Jiesuo).Sized(560, 38),
                new LinearBox(true)
                {
                    Name = "Rewards",
                    Gap = 20,
                    MainAlign = Align.Center,
                }
                    .As(out m_RewardItem)
                    .Sized(690, 150)
            )
        );
        page.CrossAlign = Align.Center;
        m_BtnGetGift = scenePage.SetButtons(
            Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnBtnGetGift).Named("BtnGetGift"),
            Ui.Button(Texts.Get("Common/Btn/HaveALook"), Theme.Calm, OnBtnGo).As(out m_BtnGo).Sized(250, 76)
        );
        m_InfoGroup = [m_Image, m_TxtName, m_Desc, m_Jiesuo, m_RewardItem];
        return scenePage;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form may have been closed while a page faded out.
        SetAlpha(1);
        ReadStops();
        m_SelectedIndex = Math.Max(0, m_List.FindIndex(static info => GrowthPathMgr.IsReached(info) && info.RewardStatus == 0));
        RefreshPage();
        m_Way.Offset = Math.Clamp(PlaceOf(m_SelectedIndex).X - m_Way.Width / 2, 0, m_Way.MaxOffset);
        Follow<UserLevelUpdateEventArgs>(RefreshPage);
        Follow<ElfPowerUpdateEventArgs>(RefreshPage);
        Follow<GrowthPathRefreshEventArgs>(() =>
        {
            ReadStops();
            RefreshPage();
        });
        WhileOpen.Subscribe<GrowthPathEventArgs>(e => Select(e.ItemIndex));
    }

    private void ReadStops()
    {
        m_List.Clear();
        m_List.AddRange(
            GrowthPathMgr
                .Instance.GROW_Info_List.Where(static info => Tables.DTGrowthPath.GetOrDefault(info.UnlockId) != null)
                .OrderBy(static info => Tables.DTGrowthPath[info.UnlockId].SortID)
        );
    }

    private void Select(int index)
    {
        m_SelectedIndex = index;
        ShowWay();
        m_BtnGetGift.ActiveSelf = m_BtnGo.ActiveSelf = false;
        m_PageAnima?.End();
        m_PageAnima = WhileOpen
            .Sequence()
            .Append(Fade(0, m_InfoGroupAlphaOut))
            .AppendCallback(ShowStop)
            .AppendInterval(m_InfoGroupAlphaInsert)
            .Append(Fade(1, m_InfoGroupAlphaIn));
    }

    private Tween Fade(float alpha, float duration) => WhileOpen.Tween(() => m_Image.Alpha, SetAlpha, alpha, duration);

    private void SetAlpha(float alpha) => Array.ForEach(m_InfoGroup, part => part.Alpha = alpha);

    private void RefreshPage()
    {
        if (m_List.Count == 0)
        {
            return;
        }

        ShowWay();
        ShowStop();
    }

    private void ShowStop()
    {
        var info = m_List[m_SelectedIndex];
        var row = Tables.DTGrowthPath[info.UnlockId];
        bool isReached = GrowthPathMgr.IsReached(info);
        bool isOpen = info.RewardStatus == 0;
        m_Image.Sprite = Sprites.Get("PackageGrowthPath/" + row.FeatureIllustration);
        m_TxtName.Value = Texts.Get(row.FunctionName);
        m_Desc.Value = Texts.Get(row.FunctionDescription);
        m_Jiesuo.FillAmount = Math.Clamp((float)info.Count / Math.Max(1, row.Count), 0, 1);
        m_Jiesuo.Caption = Texts.Get("Common/UnlockCondition1") + Texts.Get(row.UnlockDesc, Math.Min(info.Count, row.Count), row.Count);
        m_RewardItem.DestroyChildren();
        foreach (var (id, count) in RewardsOf(row))
        {
            m_RewardItem.Add(
                new GiftTap(
                    new CommonRewardInfo(id, count),
                    136,
                    !isOpen ? RewardState.Claimed
                        : isReached ? RewardState.Claimable
                        : RewardState.Open,
                    OnBtnGetGift
                )
            );
        }

        m_BtnGetGift.ActiveSelf = isReached && isOpen;
        m_BtnGo.ActiveSelf = isReached && Tables.DTChannelList.GetOrDefault(row.JumpID) is { JumpInterface.Count: > 0 };
    }

    private static IEnumerable<(int Id, int Count)> RewardsOf(DRGrowthPath row) =>
        row.RewardType.SelectMany(static id =>
            Tables.GetConfigIdType(id) == ConfigIdType.RewardGroupId
                ? RewardInfoManager.GetRewardInfoByRewardGroupId(id).Select(static reward => (reward.configId, reward.Count))
                : [(id, 1)]
        );

    private void ShowWay()
    {
        m_Way.Content.DestroyChildren();
        var way = m_Way.Content.Add(
            new UINode("Stops", c_FirstStop * 2 + c_StopDistance * (m_List.Count - 1), c_WayHeight) { IsPressTarget = true }
        );
        way.Add(
            new ProgressPath([.. Enumerable.Range(-c_StopsBeyond, m_List.Count + c_StopsBeyond * 2).Select(PlaceOf)])
            {
                Reached = m_List.FindLastIndex(GrowthPathMgr.IsReached) + c_StopsBeyond,
                Breadth = 36,
            }.Stretched()
        );
        for (int i = 0; i < m_List.Count; i++)
        {
            way.Add(CreateStop(i));
        }
    }

    private Button CreateStop(int index)
    {
        var info = m_List[index];
        var at = PlaceOf(index);
        float size = index == m_SelectedIndex ? 124 : 92;
        bool isReached = GrowthPathMgr.IsReached(info);
        return new Button()
            .OnClicked(() => GameEntry.Event.Fire(this, GrowthPathEventArgs.Create(info.UnlockId, index, info)))
            .Named($"Stop{info.UnlockId}")
            .FromTopLeft(at.X - size / 2, at.Y - size / 2, size, size)
            .With(
                new Surface("Pill", PageSurfaces.Pill).Stretched(),
                new Image(Sprites.Get("MainUI/" + Tables.DTGrowthPath[info.UnlockId].TabIcon))
                {
                    Color = SKColors.White.Fade(isReached ? 1 : 0.45f),
                }.Stretched(12, 12, 12, 12),
                !isReached ? Ui.Padlock(34).AtAnchor(1, 0, 4, -4)
                    : info.RewardStatus == 0 ? new RedDot().AtAnchor(1, 1, -4, -4)
                    : Ui.Tick(34).AtAnchor(1, 0, 4, -4)
            );
    }

    private static Vector2 PlaceOf(int stop) => new(c_FirstStop + stop * c_StopDistance, stop % 2 == 0 ? 72 : 128);

    private void OnBtnGetGift()
    {
        // While the next page fades in, the gifts of the former one can still be tapped.
        if (!m_BtnGetGift.ActiveSelf)
        {
            return;
        }

        var start = Roots.UI.ToLocal(m_BtnGetGift.Position.ToVector2());
        GrowthPathMgr.Instance.C_GET_USER_GROW_UP_REWARD(m_List[m_SelectedIndex].UnlockId, gains => TaskRewards.Fly(gains, start));
    }

    private void OnBtnGo()
    {
        int jump = Tables.DTGrowthPath[m_List[m_SelectedIndex].UnlockId].JumpID;
        if (
            jump == Way.FirstWeek && SevenDaysTaskMgr.Instance.IsCompleteAllTask
            || jump == Way.FirstSignIn && ActivityMgr.Instance.GetActivity(GameFunctionType.NoviceSevenDaysSignIn) == null
        )
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1410008"));
        }
        else if (jump != 0)
        {
            GameTaskMgr.Instance.Follow(jump);
        }
    }
}
