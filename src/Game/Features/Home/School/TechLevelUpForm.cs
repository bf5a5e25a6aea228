/*
 * Presents one technology node: what its next level brings, what it requires, and a button to
 * start the study. Build lays out empty containers once, and RefreshLevel clears and refills them
 * from the node whenever the node, its conditions or a needed material changes. At the highest
 * level there is no target row, so the window shrinks and shows only the current effects. The
 * study itself is started through the school's controller, after which the form closes.
 */
namespace Vantry.Game;

/// <summary>Shows the effects and the price of a technology's next level, and starts its study.</summary>
public sealed class TechLevelUpForm : UGuiForm
{
    private const float c_Width = 660;
    private const float c_Height = 840;
    private const float c_MaxLevelHeight = 440;
    private const float c_RightsHeight = 96;

    private Window m_Window = null!;
    private RoundButton m_Tech = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtLvUpTime = null!;
    private LinearBox m_ResultContainer = null!;
    private LinearBox m_ConditionContainer = null!;
    private LinearBox m_MaterialContainer = null!;
    private UINode m_LevelUpResult = null!;
    private UINode m_LevelCondition = null!;
    private UINode m_CanLevelUpState = null!;
    private UINode m_CantLevelUpState = null!;
    private UINode m_LevelMaxState = null!;
    /// <summary>
    /// The node from userData, replaced when an update brings a new object for the same technology.
    /// </summary>
    private TechTreeNode m_TechTreeNode = null!;
    /// <summary>
    /// Null if no school is found. The form then shows the plain study time and starts nothing.
    /// </summary>
    private TechTreeBuildItemCtrl? m_TechTreeCtrl;

    protected override UINode Build()
    {
        string study = Texts.Get("UI/TechDef/Btn/Study");
        // Conditions, materials and time share one column, so that RefreshLevel can hide them
        // together at the highest level.
        var needs = Ui.Column(
            Ui.Text(Texts.Get("UI/LevelExplain/Needs"), Role.Heading, 0.5f),
            Ui.Column().As(out m_ConditionContainer),
            Ui.Row().As(out m_MaterialContainer).Sized(0, 124),
            Ui.Row(Ui.Picture("EntityUI/wp_jdt_3", 40), Ui.Text().As(out m_TxtLvUpTime)).As(out var time)
        );
        needs.Gap = 12;
        m_ConditionContainer.Gap = 2;
        m_MaterialContainer.Gap = 34;
        needs.MainAlign = m_MaterialContainer.MainAlign = time.MainAlign = Align.Center;
        // The blank title is only a start value; RefreshLevel sets the real one.
        return AnimatePanel(
            m_Window = Ui.Window(
                    " ",
                    c_Width,
                    c_Height,
                    Ui.Column(
                        Ui.Row(
                                new RoundButton("TechTree/11", "", Theme.Calm, 104).As(out m_Tech),
                                Ui.Paragraph("", Role.Soft).As(out m_TxtDesc).Flexible()
                            )
                            .Sized(0, 120),
                        Ui.Text(Texts.Get("UI/LevelExplain/Gains"), Role.Heading, 0.5f).As(out m_LevelUpResult),
                        Ui.Column().As(out m_ResultContainer),
                        needs.As(out m_LevelCondition).Flexible(),
                        Ui.Stack(
                                Ui.Button(study, Theme.Go, OnBtnLevelUp).Sized(300, 80).AtAnchor(0.5f, 0.5f).As(out m_CanLevelUpState),
                                Ui.Button(study, Theme.Off, ShowWhatIsMissing)
                                    .Sized(300, 80)
                                    .AtAnchor(0.5f, 0.5f)
                                    .As(out m_CantLevelUpState),
                                Ui.Text(Texts.Get("Common/LevelMax"), Role.Heading, 0.5f)
                                    .Sized(500, 60)
                                    .AtAnchor(0.5f, 0.5f)
                                    .As(out m_LevelMaxState)
                            )
                            .Sized(0, 90)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_TechTreeNode = (TechTreeNode)userData!;
        m_TechTreeCtrl = BuildingMgr.Instance.GetBuild<TechTreeBuildItemCtrl>(BuildType.TechTree);
        RefreshLevel();
        // Compared by TechDef and not by node, because the event may carry another object for this
        // technology.
        WhileOpen.Subscribe<TechTreeUpdateEventArgs>(e =>
        {
            if (e.TechTreeNode is { } node && node.TechDef == m_TechTreeNode.TechDef)
            {
                m_TechTreeNode = node;
                RefreshLevel();
            }
        });
        WhileOpen.Subscribe<TechTreeNodeMeetLvUpConditionEventArgs>(e =>
        {
            if (e.TechTreeNode == m_TechTreeNode)
            {
                RefreshLevel();
            }
        });
        // Only materials in the price of the next level matter. At the highest level the target is
        // null, the comparison with true fails, and nothing is rebuilt.
        WhileOpen.Subscribe<GameResourceUpdateEventArgs>(e =>
        {
            if (m_TechTreeNode.TargetDRTechTree?.LvUpItem.Exists(item => item.ID == e.ConfigId) == true)
            {
                RefreshLevel();
            }
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseItem();
        m_TechTreeCtrl = null;
        base.OnClose(isShutdown, userData);
    }

    private void RefreshLevel()
    {
        // Without this, every refresh would add its rows below the old ones.
        CloseItem();
        var tech = m_TechTreeNode.TechDef;
        var current = m_TechTreeNode.CurrDRTechTree;
        var target = m_TechTreeNode.TargetDRTechTree;
        m_Tech.Picture.Sprite = Sprites.Get(tech.Icon);
        m_TxtDesc.Value = tech.Desc;
        bool canLevelUp = m_TechTreeNode.CanLevelUp;
        m_LevelMaxState.ActiveSelf = target == null;
        m_LevelUpResult.ActiveSelf = m_LevelCondition.ActiveSelf = target != null;
        m_CanLevelUpState.ActiveSelf = canLevelUp;
        // While there is a next level, exactly one of the two study buttons is visible; this one
        // leads to an explanation instead of a study.
        m_CantLevelUpState.ActiveSelf = target != null && !canLevelUp;
        // Room for a right is added only if the level shown has one: 840 + 96 = 936 with a next
        // level, 440 + 96 = 536 at the highest.
        m_Window.SizeDelta = new Vector2(
            c_Width,
            (target == null ? c_MaxLevelHeight : c_Height) + ((target ?? current)?.Rights != null ? c_RightsHeight : 0)
        );
        if (target == null)
        {
            m_Window.Title = tech.Name;
            ShowGains(current, null);
            return;
        }

        m_Window.Title = Texts.Get("UI/TechDef/TechName", tech.Name, target.Level);
        ShowGains(target, current);
        foreach (var condition in target.UnlockCondition)
        {
            m_ConditionContainer.Add(new CommonConditionItem(condition));
        }

        foreach (var material in target.LvUpItem)
        {
            m_MaterialContainer.Add(NeedOf(material));
        }

        // The controller's time can differ from the table's. With 3600 in the table and 3000 from
        // the controller, the text gives the full hour followed by a coloured reduction of 600
        // seconds.
        int seconds = m_TechTreeCtrl?.GetStudySeconds(target) ?? target.WaitTime;
        m_TxtLvUpTime.Value =
            seconds == target.WaitTime
                ? TimeUtility.SecondToHHMMSS(seconds)
                : $"{TimeUtility.SecondToHHMMSS(target.WaitTime)} <color=#{ConditionColors.Met}>-{TimeUtility.SecondToHHMMSS(target.WaitTime - seconds)}</color>";
    }

    // Shows the effects of a level next to those of the level before.
    private void ShowGains(DRTechTree? level, DRTechTree? last)
    {
        // If the level before had an attribute too, its value stands first and the new one follows
        // the arrow. Otherwise the new value stands alone, as it also does at the highest level,
        // where last is null.
        if (level?.Attr is { Attr_Ref: { } attribute } attr)
        {
            string house = GameEntry.ConfigTable.Tables.DTBuildDef.GetOrDefault(attribute.ConfigID)?.BuildID_Ref?.Name ?? "";
            m_ResultContainer.Add(
                last?.Attr is { } had
                    ? new TechLevelUpFormResult(attribute.Icon, house, had.Attr_Ref!.GetDesc(had.Num), attribute.ValueTxt(attr.Num))
                    : new TechLevelUpFormResult(attribute.Icon, house, attribute.GetDesc(attr.Num))
            );
        }

        // A right isn't compared with the level before; it shows only when this level itself has
        // one.
        if (level?.Rights_Ref is { } right)
        {
            m_ResultContainer.Add(new TechLevelUpFormResult(right.Icon, "", right.Desc));
        }
    }

    // A tap on the material tells where to get it.
    private static RequiredItem NeedOf(ItemNumGroup material)
    {
        // Read once per row, so the tap handler uses the same number as the row shows. With 3 of
        // 10 in stock it asks for 7, and Math.Max keeps a surplus from giving a negative number.
        int have = GameResourceMgr.GetResourceNum(material.ID);
        return Needs.Create(
            material.ID,
            have,
            material.Num,
            clicked: () => GameEntry.UI.OpenItemAccessForm(material.ID, have < material.Num, Math.Max(0, material.Num - have))
        );
    }

    /// <summary>
    /// Empties the three lists but leaves the form open; it runs before each refill and on closing.
    /// </summary>
    private void CloseItem()
    {
        m_ResultContainer.DestroyChildren();
        m_ConditionContainer.DestroyChildren();
        m_MaterialContainer.DestroyChildren();
    }

    private void OnBtnLevelUp()
    {
        // Checked again at the tap, because the visible button only reflects the last refresh.
        if (m_TechTreeNode is { CanLevelUp: true, TargetDRTechTree: { } target })
        {
            m_TechTreeCtrl?.Study(target.ID);
            Close();
        }
    }

    private void ShowWhatIsMissing()
    {
        // Unmet conditions are named first, since no amount of material would help then. Only
        // after that is the stock checked, with tips and ways to get what is short.
        if (!m_TechTreeNode.IsMeetLvUpCondition)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.Unmet);
        }
        else if (m_TechTreeNode.TargetDRTechTree is { } target)
        {
            GameResourceMgr.SatisfyResourceNum(target.LvUpItem, isShowTip: true, isShowItemAccess: true, isShowExchange: true);
        }
    }
}

/// <summary>One effect of a level, and its previous value.</summary>
internal sealed class TechLevelUpFormResult : Surface
{
    /// <param name="house">The building that the effect is limited to; "" for all.</param>
    public TechLevelUpFormResult(string icon, string house, string desc, string next = "")
        : base("Card", Surfaces.Card)
    {
        this.Sized(0, 84);
        var words = Ui.Column(Ui.Text(desc, Role.Note)).Flexible();
        words.Gap = 0;
        if (house != "")
        {
            // The house is added after the description but moved to index 0, so it stands above
            // it.
            words.Add(Ui.Text(house, Role.Soft)).SiblingIndex = 0;
        }

        var row = Add(Ui.Row(Ui.Picture(icon, 56), words).Stretched(16, 6, 16, 8));
        // An empty next value means that there is nothing to compare, so the arrow and the second
        // value are left out.
        if (next != "")
        {
            row.Add(new Surface("Arrow", Surfaces.Arrow, 4).Sized(34, 34));
            row.Add(Ui.Text($"<color=#{ConditionColors.Met}>{next}</color>", Role.Heading));
        }
    }
}
