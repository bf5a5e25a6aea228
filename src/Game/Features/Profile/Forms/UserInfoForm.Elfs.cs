/*
 * Lays out the lower area of the profile, where PaintMeadow draws the landscape and the role, the
 * buttons and the elf slots are placed on it as child nodes. The height of the ground is shared by
 * the drawing and the placing of the role, so both move together. Each slot has a plus sign and a
 * place for an elf, and RefreshElfDisplayField shows one of them depending on how many elves are
 * chosen. A tap on any slot opens the same selection form.
 */
namespace Vantry.Game;

// The player's figure on a meadow, with the chosen elves in front.
public partial class UserInfoForm
{
    private const float c_Width = 614;
    /// <summary>
    /// Distance from the lower edge of the meadow up to the ground line. The role's node is placed
    /// at this height and the hills are drawn relative to it.
    /// </summary>
    private const float c_Ground = 216;

    /// <summary>
    /// X counts from the left edge of the meadow and Y from the ground line, with negative values
    /// above it: (118, -46) stands 46 higher than the ground.
    /// </summary>
    private static readonly (float X, float Y, SKColor Color)[] s_Flowers =
    [
        (60, 10, Theme.Quality[4]),
        (118, -46, Theme.Gold),
        (486, -34, Theme.White),
        (552, 8, Theme.Gold),
        (430, 14, Theme.Quality[4]),
    ];

    private readonly UIEntityAnchoring[] m_ElfDisplayFieldUIEntityAnchings = UIEntityAnchoring.CreateMany(ProfileRules.MaxShownElves);
    /// <summary>
    /// Has the same length as the array of elf places, and index i means the same slot in both.
    /// </summary>
    private readonly UINode[] m_ElfDisplayFieldEmptys = new UINode[ProfileRules.MaxShownElves];
    private UINode m_ElfDisplayFieldRedPoint = null!;

    private UINode Meadow()
    {
        var slots = Ui.Row();
        for (int i = 0; i < ProfileRules.MaxShownElves; i++)
        {
            m_ElfDisplayFieldEmptys[i] = new Surface("Plus", Surfaces.Plus, 4).Sized(32, 32).AtAnchor(0.5f, 0.5f);
            // The handler gets no index, because the choice is made for all slots together in the
            // selection form.
            slots
                .Add(new Button($"BtnSelectElf{i}").OnClicked(OnBtnSelectElf).Sized(1, 148).Flexible())
                .With(Ui.Card().Stretched(), m_ElfDisplayFieldEmptys[i], m_ElfDisplayFieldUIEntityAnchings[i].Stretched(6, 10, 6, 6));
        }

        return new Surface("Meadow", PaintMeadow, 4)
            .Flexible()
            .With(
                m_RoleSkinIcon.Sized(300, 330).AtAnchor(0.5f, 0, 0, c_Ground),
                Ui.Button(Texts.Get("UI/Cloths/DressUp"), Theme.Calm, OnBtnClickChangeRoleSkin, CurrencyType.ClothbookPoint.Picture)
                    .Costless()
                    .Named("BtnChangeRoleSkin")
                    .Sized(200, 60)
                    .AtAnchor(1, 1, -16, -16),
                Ui.Button(
                        Texts.Get("UI/UserInfo/Photo"),
                        Theme.Calm,
                        static () => GameEntry.UI.OpenUIForm(UIFormId.ShareForm),
                        "HUD/picture"
                    )
                    .Named("BtnPhoto")
                    .Sized(170, 60)
                    .AtAnchor(0, 1, 16, -16),
                Ui.Text(Texts.Get("UI/UserInfo/ElvesOnShow"), Role.Label, 0.5f).Sized(300, 34).AtAnchor(0.5f, 0, 0, 174),
                slots.Sized(c_Width - 28, 150).AtAnchor(0.5f, 0, 0, 16),
                new RedDot().As(out m_ElfDisplayFieldRedPoint).AtAnchor(1, 0, -8, 148)
            );
    }

    /// <summary>
    /// Brings the slots in line with the chosen elves. The caller decides about the red dot: false
    /// after a new choice, the present state when other data changed.
    /// </summary>
    private void RefreshElfDisplayField(bool isShowRedPoint)
    {
        m_ElfDisplayFieldRedPoint.ActiveSelf = isShowRedPoint;
        var elfs = Player.GetDisplayElfs();
        for (int i = 0; i < m_ElfDisplayFieldEmptys.Length; i++)
        {
            // With two elves chosen, slots 0 and 1 show them and the others show the plus sign.
            // Elves beyond the last slot are not shown.
            bool isShown = i < elfs.Count;
            m_ElfDisplayFieldEmptys[i].ActiveSelf = !isShown;
            if (isShown)
            {
                m_ElfDisplayFieldUIEntityAnchings[i].Show(elfs[i]);
            }
            else
            {
                // Removes the elf of an earlier choice, which would otherwise stay behind the plus
                // sign.
                m_ElfDisplayFieldUIEntityAnchings[i].Clear();
            }
        }
    }

    private void OnBtnSelectElf()
    {
        // While the function is locked, the player only gets a message and the red dot is left as
        // it is.
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Illustrated))
        {
            TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/ElfShowLock"));
            return;
        }

        GameEntry.UI.OpenUIForm(UIFormId.ElfDisplaySelectForm);
        m_ElfDisplayFieldRedPoint.ActiveSelf = false;
    }

    private static void OnBtnClickChangeRoleSkin()
    {
        // Either the dress form opens or the player is told which condition is still unmet.
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.RoleDress))
        {
            GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        }
        else
        {
            FunctionUnlockMgr.Instance.ShowUnlockConditionUnmetTip(GameFunctionType.RoleDress);
        }
    }

    private static void PaintMeadow(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var frame = Pen.Box(0, 0, rect.Width, rect.Height, 26);
        canvas.DrawPath(frame, Pen.VerticalGradient(rect, Theme.Sea.Lighten(0.62f), Theme.Foam, Theme.GrassA.Lighten(0.35f)));
        // The clip keeps hills and flowers inside the rounded frame. Save must be paired with the
        // Restore below, which lifts the clip again.
        canvas.Save();
        canvas.ClipPath(frame, SKClipOperation.Intersect, antialias: true);
        // Canvas coordinates grow downwards: with the bottom at 500, the ground lies at 500 - 216
        // = 284.
        float ground = rect.Bottom - c_Ground;
        using var far = Pen.Oval(rect.Width * 0.16f, ground + 250, rect.Width * 0.6f, 340);
        using var near = Pen.Oval(rect.Width * 0.66f, ground + 290, rect.Width * 0.9f, 350);
        canvas.DrawPath(far, Pen.VerticalGradient(far.Bounds, Theme.GrassA.Lighten(0.45f), Theme.GrassA));
        // Drawn second, so that this hill covers the far one where they overlap.
        canvas.DrawPath(near, Pen.VerticalGradient(near.Bounds, Theme.GrassA.Lighten(0.2f), Theme.GrassB));
        // Lies under the role, which is centred in the same way and stands at the ground line.
        canvas.DrawOval(rect.MidX, ground - 8, 104, 17, Pen.Fill(Theme.Green.Fade(0.5f)));
        foreach (var (x, y, color) in s_Flowers)
        {
            canvas.DrawShaded(Pen.Star(x, ground + y, 12, 0.6f, 5, 0.4f), color.Lighten(0.2f), 1.6f, 1.5f);
            canvas.DrawCircle(x, ground + y, 3.4f, Pen.Fill(Theme.Cream));
        }

        // Has to come before the border is drawn, because a line is centred on its path and the
        // clip would cut off its outer half.
        canvas.Restore();
        canvas.DrawPath(frame, Pen.Line(Theme.White, 6));
        // Drawn over the wider white line on the same path, which leaves (6 - 3) / 2 = 1.5 of
        // white visible on each side.
        canvas.DrawPath(frame, Pen.Line(Theme.Calm, 3));
    }
}
