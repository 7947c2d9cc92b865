/**
 * The desktop's bare page; its script tag has no page number, which makes the script draw the
 * desktop into the empty body.
 */
export const desktopHtml = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <meta name="referrer" content="no-referrer" />
    <link rel="icon" href="/icon" />
    <title>Morva Pallex</title>
    <link rel="stylesheet" href="/desktop/main.css" />
    <script src="/desktop/main.js" defer></script>
  </head>
  <body></body>
</html>
`;
