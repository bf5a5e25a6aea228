/*
 * Shows one prize at a time and then reports whether the player wants to skip the later ones.
 * OnOpen starts the animation of the scroll and lets Show bring in the prize after c_UnrollTime.
 * The answer goes out from OnClose, so whoever opened the form can use the callback to wait for
 * its end, as DrawCardRewardForm does before it goes on to the next result.
 */
namespace Vantry.Game;

/// <param name="m_action">Called with whether the player wants to skip the others.</param>
public sealed record SpecialShowDrawcardParam(ResItem Item, Action<bool> m_action);

/// <summary>Presents a special prize on a scroll that unrolls.</summary>
public sealed class DrawCardQualityDisplayForm : UGuiForm
{
    private const float c_UnrollTime = 1.2f;

    private UINode m_Behind = null!;
    private UINode m_Thing = null!;
    private FigureView ResultSingleEff = null!;
    private Check m_toggle = null!;
    /// <summary>
    /// Set from OnOpen until the end of OnClose, and null in between.
    /// </summary>
    private SpecialShowDrawcardParam? m_Param;

    protected override UINode Build()
    {
        var page = new ScenePage("", new UINode("Behind").As(out m_Behind).Stretched());
        ResultSingleEff = PackFigures.Create("Gacha/ResultSingleEff");
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(-25, 170, 800),
            ResultSingleEff.FromTopLeft(0, 54, 750, 1000),
            new UINode("Thing").As(out m_Thing).Stretched()
        );
        page.Add(new Button("BtnClose").OnClicked(Close).Stretched());
        // Moves the scene in front of the button that fills the page. Otherwise the button would
        // lie over the check and take its clicks.
        page.Scene.SetAsLastSibling();
        page.Scene.Add(
            new Surface("Pill", PageSurfaces.Pill)
                .FromTopLeft(225, 1160, 300, 60)
                .With(new Check(Texts.Get("UI/DrawCard/SkipOthers")).As(out m_toggle).Stretched(22, 10, 14, 10))
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (SpecialShowDrawcardParam)userData!;
        // The form is used again for the next prize, so the last choice has to be undone, here
        // without raising a change.
        m_toggle.SetSilently(false);
        if (DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId) is { } pool)
        {
            m_Behind.Add(Backdrops.Picture("DrawCards/Place/" + pool.PoolsIcon).Stretched());
        }

        // The figure is created once in Build, so its animation has to be started again for each
        // prize.
        ResultSingleEff.Figure.SetAnimation("Idle", loops: false, 0);
        PlayUISound(SoundId.DrawSpecial);
        // m_Param is read when the delay fires, not now, and OnClose sets it to null. The delay
        // therefore has to hang on WhileOpen and end with the form.
        WhileOpen.Delay(c_UnrollTime, () => Show(m_Param.Item));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Thing.DestroyChildren();
        m_Behind.DestroyChildren();
        base.OnClose(isShutdown, userData);
        // A tap before the scroll has unrolled also ends here, so the callback is still called and
        // the results go on. At shutdown there is nothing to go on with.
        if (!isShutdown)
        {
            m_Param?.m_action(m_toggle.IsOn);
        }

        m_Param = null;
    }

    private void Show(ResItem item)
    {
        int quality = (int)GameEntry.ConfigTable.Tables.GetItemQuality(item.ConfigId);
        var color = Theme.Quality[quality];
        bool isElf = GameEntry.ConfigTable.Tables.GetConfigIdType(item.ConfigId) == ConfigIdType.ElfId;
        // Only S and the qualities with a higher number get an effect. Its parent is added before
        // the prize and so lies behind it.
        if (quality >= (int)Quality.S)
        {
            WhileOpen.OpenUIEffect(
                UIExtension.GetQualityDrawCardSpritePath(quality),
                new UIEffectItemParam { parent = m_Thing.Add(new UINode("EffectParent", 1, 1).CenteredAt(375, 800)), Scale = 2 }
            );
        }

        // Elves are drawn larger than other prizes, 430 against 260, and stand lower, at 888
        // instead of 800.
        var thing = m_Thing.Add(new UINode("Thing").Sized(isElf ? 430 : 260).StandingAt(375, isElf ? 888 : 800));
        WhileOpen.OpenUIEntity(
            item.ConfigId,
            new UIEntityItemParam
            {
                parent = thing,
                IsLerp = true,
                AnimStateName = ElfBody.Cute,
            }
        );
        // Added after the prize, so that the ribbon and the name lie in front of its foot.
        m_Thing.With(
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = color }.FromTopLeft(95, 1024, 560, 86),
            Ui.QualityBadge(quality, 56).FromTopLeft(150, 1038),
            Ui.OutlinedText(GameResourceMgr.GetResourceName(item.ConfigId), 34, color.Darken(0.6f)).FromTopLeft(232, 1038, 352, 52)
        );
        if (item.IsNew)
        {
            m_Thing.Add(
                Ui.OutlinedText(Texts.Get("UI/DrawCard/New"), 30, Theme.Stop.Darken(0.55f))
                    .Named("New")
                    .FromTopLeft(540, 1000, 110, 40)
                    .Rotated(8)
            );
        }
    }
}
